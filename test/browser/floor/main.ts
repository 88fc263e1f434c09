/** The least that a page with our two renderers can do: a triangle and a word. The game's start is measured against it. */
import { Container, WebGLRenderer as PixiRenderer, Text } from 'pixi.js'
import { Camera, CircleGeometry, Mesh, MeshBasicMaterial, WebGLRenderer } from 'three'

const [width, height] = [innerWidth, innerHeight]
const canvas = document.body.appendChild(Object.assign(document.createElement('canvas'), { width, height }))
const context = canvas.getContext('webgl2', { antialias: true, depth: true, stencil: true })
if (!context) throw new Error('this browser has no WebGL 2')

const three = new WebGLRenderer({ canvas, context })
const pixi = new PixiRenderer()
await pixi.init({ canvas, context, width, height, skipExtensionImports: true })

three.resetState()
three.render(new Mesh(new CircleGeometry(1, 3), new MeshBasicMaterial({ color: 'green' })), new Camera())
pixi.resetState()
const word = new Text({ text: 'Break', style: { fill: 'white' } })
pixi.render({ container: new Container({ children: [word] }), clear: false })

// Like the game's splash screen, it waits until the GPU has drawn.
const fence = context.fenceSync(context.SYNC_GPU_COMMANDS_COMPLETE, 0)
context.flush()
do await new Promise(requestAnimationFrame)
while (fence && context.getSyncParameter(fence, context.SYNC_STATUS) !== context.SIGNALED)
performance.mark('first picture')
