import { type Aim, REST_PULL, strokeSpeed } from './aim.ts'
import type { Drawing } from './drawing.ts'
import type { Entity } from './entity.ts'
import { isBall } from './ghost.ts'
import type { Lines } from './lines.ts'
import type { V3 } from './types.ts'
import { copy, length, quatFromEuler, set } from './vectors.ts'

/** The arrow head inside of a ring, as a fraction of it. */
const INNER = 0.5
/** Distance between two dots of a jump's trajectory, and their width. */
const DOT_GAP = 0.8
const DOT_SIZE = 0.2
const MAX_DOTS = 80
const GHOST_ALPHA = 0.35
/** Distance of the tip at full power, and the share of the way there that is drawn. */
const FULL_PULL = 13.9
const PULL_SHOWN = 0.4
/** Key offsets of an entity's parts: the cue, the ghost, then the marks of lines. */
const CUE = 1
const GHOST = 2
const MARKS = 10

export function drawTool(drawing: Drawing, tool: Entity): void {
  const { aim, lines } = tool
  if (!lines) return
  if (!aim) drawLines(drawing, tool, lines, 1)
  else {
    if (aim.showLine) drawLines(drawing, tool, lines, aim.alpha)
    if (aim.jump && aim.showLine) drawFlight(drawing, tool, aim)
    drawCue(drawing, tool, aim)
  }
}

function drawLines(drawing: Drawing, tool: Entity, lines: Lines, alpha: number) {
  const { from, to, direction } = drawing
  const shade = alpha * tool.tint[3]
  let part = MARKS
  for (let i = 0; i < lines.count; i++) {
    const line = lines.list[i]
    copy(from, line.start)
    copy(direction, line.direction)
    if (lines.local) {
      rotateZ(from, lines.turn)
      rotateZ(direction, lines.turn)
      for (let k = 0; k < 3; k++) from[k] += tool.pos[k]
    }
    for (let k = 0; k < 3; k++) to[k] = from[k] + direction[k] * line.length
    if (line.length > 0) {
      const strip = band(drawing, from, to, lines.def.seg_w ?? 0.1, line.add)
      tint(strip.c1, line.color, shade)
      tint(strip.c2, line.endColor, line.fade ? 0 : shade)
    }
    part = drawMark(drawing, tool, part, line.startMark, from, line.color, shade, line.size1, line.size2)
    part = drawMark(drawing, tool, part, line.endMark, to, line.endColor, shade, line.size1, line.size2)
  }
}

function band(drawing: Drawing, a: V3, b: V3, width: number, add: boolean) {
  const strip = drawing.strips.next()
  copy(strip.from, a)
  copy(strip.to, b)
  strip.width = width
  strip.spl = ''
  strip.sprite = ''
  strip.frame = 0
  strip.blend = add ? 1 : 0
  strip.depth = true
  return strip
}

function tint(out: number[], color: V3, alpha: number) {
  copy(out, color)
  out[3] = color[3] * alpha
}

function rotateZ(v: number[], angle: number) {
  const c = Math.cos(angle)
  const s = Math.sin(angle)
  set(v, v[0] * c - v[1] * s, v[0] * s + v[1] * c, v[2])
}

/** Draws a mark flat at `at`, along the line, and gives the number of the next part. */
function drawMark(
  drawing: Drawing,
  tool: Entity,
  part: number,
  mark: number,
  at: V3,
  color: V3,
  alpha: number,
  size1: number,
  size2: number,
): number {
  const { node_ring, node_head, node_cue } = tool.def
  if (mark === 1) {
    drawFlatMesh(drawing, tool.key + part, node_ring, at, color, alpha, size1)
    drawFlatMesh(drawing, tool.key + part + 1, node_head, at, color, alpha, size1 * INNER)
  } else if (mark === 2) drawFlatMesh(drawing, tool.key + part, node_head, at, color, alpha, size2)
  else if (mark === 3) drawFlatMesh(drawing, tool.key + part, node_cue, at, color, alpha, size2)
  return part + 2
}

function drawFlatMesh(
  drawing: Drawing,
  key: number,
  file: string | undefined,
  at: V3,
  color: V3,
  alpha: number,
  size: number,
) {
  if (!file) return
  const mesh = drawing.mesh(key, file)
  copy(mesh.pos, at)
  quatFromEuler(mesh.rot, 0, 0, Math.atan2(drawing.direction[1], drawing.direction[0]))
  set(mesh.scale, size, size, size)
  tint(mesh.tint, color, alpha)
}

/**
 * A cue that is pulled back is drawn nearer to the ball than it is, since a full pull would take it out of the picture.
 * Beyond that it moves on in full, so scripts can still put it out of sight.
 */
const drawnPull = (pull: number) =>
  pull - (1 - PULL_SHOWN) * Math.min(Math.max(pull - REST_PULL, 0), FULL_PULL - REST_PULL)

/** Draws the cue. Its tip lies on a line through the ball's centre that rises away from the aim. */
function drawCue(drawing: Drawing, tool: Entity, aim: Aim) {
  const alpha = aim.alpha * aim.cueAlpha * tool.tint[3]
  if (!tool.def.mesh_cue || alpha <= 0) return
  const cue = drawing.mesh(tool.key + CUE, tool.def.mesh_cue)
  const pull = drawnPull(aim.pull)
  const level = Math.cos(aim.tilt) * pull
  set(
    cue.pos,
    aim.ball[0] - level * Math.cos(aim.azimuth),
    aim.ball[1] - level * Math.sin(aim.azimuth),
    aim.ball[2] + Math.sin(aim.tilt) * pull,
  )
  quatFromEuler(cue.rot, 0, aim.tilt, aim.azimuth)
  set(cue.tint, tool.tint[0], tool.tint[1], tool.tint[2])
  cue.tint[3] = alpha
}

/** Dots along a jump's trajectory, once the stroke has a strength. */
function drawFlight(drawing: Drawing, tool: Entity, aim: Aim) {
  const { dot_spl, dot_sp_name } = tool.def
  const { gravity } = tool.world
  if (!(aim.ballSpeed > 0) || !dot_spl || !dot_sp_name || !(gravity > 0)) return
  const speed = strokeSpeed(aim.ballSpeed)
  const landing = (2 * speed * aim.direction3D[2]) / gravity
  const step = DOT_GAP / speed
  for (let t = step, n = 0; t < landing && n < MAX_DOTS; t += step, n++) {
    const dot = drawing.particles.next()
    const far = speed * t
    set(
      dot.pos,
      aim.ball[0] + far * aim.direction3D[0],
      aim.ball[1] + far * aim.direction3D[1],
      aim.ball[2] + far * aim.direction3D[2] - (gravity * t * t) / 2,
    )
    dot.size = DOT_SIZE
    dot.aspect = 1
    dot.turn = 0
    dot.spl = dot_spl
    dot.sprite = dot_sp_name
    set(dot.tint, 1, 1, 1)
    dot.tint[3] = aim.alpha
    dot.blend = 1
    dot.flat = false
    dot.depth = true
  }
}

/** The ghost ball at the contact, and both balls' paths from there. */
export function drawGhost(drawing: Drawing, ball: Entity, width: number): void {
  const { ghost, def, world } = ball
  if (!ghost?.shown) return
  const file = def.ani_body && world.meshes.get(def.ani_body)
  if (file) {
    const mesh = drawing.mesh(ball.key + GHOST, file)
    copy(mesh.pos, ghost.centre)
    quatFromEuler(mesh.rot, 0, 0, 0)
    set(mesh.tint, 1, 1, 1)
    mesh.tint[3] = GHOST_ALPHA
  }
  drawGhostLine(drawing, ghost.centre, ghost.cuePath, width)
  if (ghost.target && isBall(ghost.target)) drawGhostLine(drawing, ghost.target.pos, ghost.ballPath, width)
}

function drawGhostLine(drawing: Drawing, start: V3, along: V3, width: number) {
  if (length(along) === 0) return
  const { to } = drawing
  for (let i = 0; i < 3; i++) to[i] = start[i] + along[i]
  const strip = band(drawing, start, to, width, false)
  set(strip.c1, 1, 1, 1)
  strip.c1[3] = GHOST_ALPHA * 2
  copy(strip.c2, strip.c1)
}
