/*
 * Builds Pixi meshes whose shader can grey a texture, mask it and colour it per vertex. `mesh`
 * turns plain number lists into vertex buffers and the material into textures and uniforms. What
 * the caller omits gets a neutral value, so that one shader program serves all combinations.
 */
import { Buffer, BufferUsage, Geometry, GlProgram, Mesh, Shader, Texture, UniformGroup } from 'pixi.js'

const vertex = /* glsl */ `
in vec2 aPosition; in vec2 aUV; in vec2 aMask; in vec4 aColor;
out vec2 vUV; out vec2 vMask; out vec4 vColor;
uniform mat3 uProjectionMatrix, uWorldTransformMatrix, uTransformMatrix;
uniform vec4 uWorldColorAlpha, uColor;
void main() {
  vUV = aUV; vMask = aMask; vColor = aColor * uColor * uWorldColorAlpha;
  mat3 m = uProjectionMatrix * uWorldTransformMatrix * uTransformMatrix;
  gl_Position = vec4((m * vec3(aPosition, 1.0)).xy, 0.0, 1.0);
}`

/**
 * Colours stay premultiplied throughout, so a mask scales all four channels. With `uSplitAlpha`
 * the mask's green replaces the texture's own alpha instead. Grey comes first and leaves alpha as
 * it is.
 */
const fragment = /* glsl */ `
in vec2 vUV; in vec2 vMask; in vec4 vColor;
uniform sampler2D uTexture, uMaskTexture; uniform float uGrey, uSplitAlpha;
out vec4 finalColor;
void main() {
  vec4 c = texture(uTexture, vUV), m = texture(uMaskTexture, vMask);
  c.rgb = mix(c.rgb, vec3(dot(c.rgb, vec3(0.299, 0.587, 0.114))), uGrey);
  if (uSplitAlpha > 0.5) { c.rgb *= m.g; c.a = m.g; } else c *= m.a;      // videos carry their alpha as a grey image
  finalColor = c * vColor;
}`

/**
 * The lists run in parallel: corner i has its position and UV at 2i and 2i + 1. Every three
 * indices form a triangle.
 */
interface MeshData {
  positions: readonly number[]
  uvs: readonly number[]
  indices: readonly number[]
  /** Mask UVs; absent: no mask. */
  masks?: readonly number[]
  /** Premultiplied RGBA per vertex; absent: white. */
  colours?: readonly number[]
}

export interface MeshMaterial {
  texture: Texture
  mask?: Texture
  grey?: boolean
  splitAlpha?: boolean
}

/** Meshes with a custom shader, for what the sprite batch cannot draw: masks, greyscale, vertex colours. */
export class CustomMeshes {
  readonly #program = GlProgram.from({ vertex, fragment, name: 'custom-mesh' })

  mesh(meshData: MeshData, material: MeshMaterial): Mesh<Geometry, Shader> {
    // A quad has 8 position numbers, thus 4 corners, and gets 8 mask numbers and 16 colour numbers
    // by default. Without `masks` each corner reads the middle of the mask.
    const corners = meshData.positions.length / 2
    const buffer = (data: readonly number[]) =>
      new Buffer({ data: new Float32Array(data), usage: BufferUsage.VERTEX | BufferUsage.COPY_DST })
    const geometry = new Geometry({
      attributes: {
        aPosition: { buffer: buffer(meshData.positions), format: 'float32x2' },
        aUV: { buffer: buffer(meshData.uvs), format: 'float32x2' },
        aMask: { buffer: buffer(meshData.masks ?? Array(corners * 2).fill(0.5)), format: 'float32x2' },
        aColor: { buffer: buffer(meshData.colours ?? Array(corners * 4).fill(1)), format: 'float32x4' },
      },
      indexBuffer: new Uint32Array(meshData.indices),
    })
    const { texture, mask = Texture.WHITE } = material
    // The shader samples the whole source and ignores the texture's frame, so UVs must be given
    // relative to the source.
    const shader = new Shader({
      glProgram: this.#program,
      resources: {
        uTexture: texture.source,
        uMaskTexture: mask.source,
        meshUniforms: new UniformGroup({
          uGrey: { value: material.grey ? 1 : 0, type: 'f32' },
          uSplitAlpha: { value: material.splitAlpha ? 1 : 0, type: 'f32' },
        }),
      },
    })
    return new Mesh({ geometry, shader, texture })
  }
}
