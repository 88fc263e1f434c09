/** Three round lamps hang in a row over the table, the middle one over its centre. In table units. */
export const LAMPS = { gap: 9.5, z: 14, radius: 2.3 }
export const LAMPS_X = [-LAMPS.gap, 0, LAMPS.gap]

/** The same for shaders: `lamp` gives the place of lamp -1, 0 or 1. */
export const lampsGLSL = /* glsl */ `
const float LZ = float(${LAMPS.z}), LR = float(${LAMPS.radius});
vec3 lamp(int i) { return vec3(float(i) * float(${LAMPS.gap}), 0.0, LZ); }`
