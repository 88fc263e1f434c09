import { ballCap } from '../parts/accessories.ts'
import { cloth, knit } from '../parts/body.ts'
import { stand } from '../parts/clothes.ts'
import { crop, Hair, hairline } from '../parts/hair.ts'
import type { Person } from '../render/person.ts'

/** For players without a photo: a young player in the club's cap, who could be anybody. */
export const person: Person = {
  background: '#6a4420',
  turn: -0.2,
  face: { skin: '#d9a276', slim: 0.95, iris: '#4d2a12', brows: '#24150d', lid: 0.7, smile: 1.2, nose: 0.85 },
  onHead: () => [
    new Hair([], crop(0.05, hairline(0.46, 0.02, -0.2))).part('#24150d'),
    ...ballCap('#0f7a5e', '#f2ead8'),
  ],
  onBody: ({ body }) => [
    body.garment(0.03, cloth('#efe6d2'), (_x, y) => y + 1.42),
    stand(body, knit('#0f7a5e', 0.6)),
  ],
}
