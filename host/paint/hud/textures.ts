import { ImageSource, Texture } from 'pixi.js'
import type { Source } from '../../hud/types.ts'
import type { Art, Page, Pictures } from '../pictures.ts'
import type { Area } from './patch.ts'

/** A texture and the region of an image that it holds. */
export interface TextureRegion extends Area {
  texture: Texture
}

const RENDER_TEXTURE_URL = /^(snap|PoolView|ShowView):\/\//

/** HUD textures: sprites, single images, and render textures published under a name. */
export class HudTextures {
  readonly #pictures: Pictures
  readonly #pages = new Map<Page, Texture>()
  readonly #renderTextures = new Map<string, TextureRegion>()

  constructor(pictures: Pictures) {
    this.#pictures = pictures
  }

  #texture(page: Page): Texture {
    let texture = this.#pages.get(page)
    if (!texture) {
      const source = new ImageSource({
        resource: page.bitmap,
        alphaMode: 'premultiplied-alpha',
        autoGenerateMipmaps: true,
        autoGarbageCollect: false,
      })
      texture = new Texture({ source })
      this.#pages.set(page, texture)
    }
    return texture
  }

  #ofArt(art: Art): TextureRegion {
    const { page, cut, w, h, scale } = art
    const x = (n: number) => n / (w * scale)
    const y = (n: number) => n / (h * scale)
    return {
      texture: this.#texture(page),
      w,
      h,
      part: [x(cut.ox), y(cut.oy), x(cut.ox + cut.pw), y(cut.oy + cut.ph)],
      at: [cut.x / page.w, cut.y / page.h, (cut.x + cut.pw) / page.w, (cut.y + cut.ph) / page.h],
    }
  }

  /** Whether the URL names a render texture. */
  isRenderTexture(url: string | undefined): url is string {
    return !!url && RENDER_TEXTURE_URL.test(url)
  }

  /** The texture with this picture; null while it is missing or loading. */
  of(source: Source): TextureRegion | null {
    if (source.sheet) {
      const art = this.#pictures.sprite(source.sheet, source.sprite ?? '', source.frame)
      return art && this.#ofArt(art)
    }
    if (!source.url) return null
    if (this.isRenderTexture(source.url)) return this.#renderTextures.get(source.url) ?? null
    const art = this.#pictures.picture(source.url)
    return art && this.#ofArt(art)
  }

  /** Frees a single image: its texture, and its pixels. */
  freePicture(url: string): void {
    const page = this.#pictures.forget(url)
    if (!page) return
    this.#pages.get(page)?.destroy(true)
    this.#pages.delete(page)
    page.bitmap.close()
  }

  /** The render texture published under this name. */
  published(name: string | undefined): TextureRegion | null {
    return (name && this.#renderTextures.get(name)) || null
  }

  /** All names that stand for this texture. */
  namesOf(texture: Texture): string[] {
    return [...this.#renderTextures].flatMap(([name, region]) => (region.texture === texture ? [name] : []))
  }
  forget(name: string): void {
    this.#renderTextures.delete(name)
  }

  /** Gives a texture a name. True when the name did not stand for it before. */
  publish(name: string, region: TextureRegion): boolean {
    const old = this.#renderTextures.get(name)
    this.#renderTextures.set(name, region)
    return old?.texture !== region.texture
  }
}
