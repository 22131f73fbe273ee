import Pad from 'signature_pad'
import { getFrame, placeLines, type SignatureLine } from './signatureLines'

/** Pixels of the picture for one of the screen, on every phone alike. */
const PICTURE_SHARPNESS = 2

function setSize(canvas: HTMLCanvasElement, width: number, height: number, sharpness: number) {
  canvas.width = Math.ceil(width * sharpness)
  canvas.height = Math.ceil(height * sharpness)
  canvas.getContext('2d')?.scale(sharpness, sharpness)
}

/** The drawing and nothing around it, as the data URL of a PNG. */
export function drawPicture(lines: readonly SignatureLine[]): string {
  const canvas = document.createElement('canvas')
  const { left, top, right, bottom } = getFrame(lines)
  setSize(canvas, right - left, bottom - top, PICTURE_SHARPNESS)
  new Pad(canvas).fromData(placeLines(lines, { left, top }))
  return canvas.toDataURL('image/png')
}

interface SignatureCanvasOptions {
  readonly onStart: () => void
  readonly onLine: (line: SignatureLine) => void
}

/** Or the browser takes a quick last stroke for a swipe that goes on, and the next tap only ends it. */
const isNoSwipe = (touch: TouchEvent) => touch.preventDefault()

/** Draws on a canvas: what's shown there, and what the finger adds. */
export function openSignatureCanvas(canvas: HTMLCanvasElement, { onStart, onLine }: SignatureCanvasOptions) {
  const pad = new Pad(canvas, { minWidth: 1.5 })
  let shown: readonly SignatureLine[] = []
  let scale = 1
  let isDrawing = false

  const draw = () => {
    const { clientWidth: width, clientHeight: height } = canvas
    if (!width || !height) return
    setSize(canvas, width, height, Math.max(1, window.devicePixelRatio))
    // The keyboard may close under a finger that's signing.
    if (isDrawing) return pad.redraw()
    const { right, bottom } = getFrame(shown)
    scale = Math.min(1, width / right, height / bottom)
    pad.fromData(placeLines(shown, { scale }))
  }

  pad.addEventListener('beginStroke', () => {
    isDrawing = true
    onStart()
  })
  pad.addEventListener('endStroke', () => {
    isDrawing = false
    for (const line of placeLines(pad.toData().slice(-1), { scale: 1 / scale })) onLine(line)
  })
  canvas.addEventListener('touchmove', isNoSwipe, { passive: false })
  const resizing = new ResizeObserver(draw)
  resizing.observe(canvas)

  return {
    show(lines: readonly SignatureLine[]) {
      shown = lines
      draw()
    },
    close() {
      resizing.disconnect()
      canvas.removeEventListener('touchmove', isNoSwipe)
      pad.off()
    },
  }
}
