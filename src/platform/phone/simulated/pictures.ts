/*
 * Keeps pictures as data URLs in key-value storage under made-up file addresses, and gets new ones
 * by drawing on a canvas or by asking for a file. Drawing and choosing both yield a data URL,
 * which becomes readable by address only once the caller has passed it to `store`.
 */
import { createId } from '../../../util/id'
import type { KeyValueStorage } from '../../storage'
import { Cancelled } from '../handlers'

/** Pictures in the browser's database, as data URLs under addresses like those of a phone's files. */
export function createPictures(storage: KeyValueStorage) {
  return {
    async store(picture: string): Promise<string> {
      const address = `file:///simulated/${createId()}.jpg`
      await storage.write(new Map([[address, picture]]))
      return address
    },
    // An address that is unknown or was removed gives an empty text, not an error.
    read: async (address: string) => String((await storage.read(address)) ?? ''),
    remove: (addresses: readonly string[]) =>
      storage.write(new Map(addresses.map(address => [address, undefined]))),
  }
}

let drawn = 0

/** A picture that differs from the one before. */
export function drawPicture(): string {
  drawn += 1
  const canvas = globalThis.document?.createElement('canvas')
  const context = canvas?.getContext('2d')
  // Without a page the number itself is the content, so two such pictures still differ, though no
  // image can be decoded from them.
  if (!canvas || !context) return `data:image/jpeg;base64,${btoa(`Picture ${drawn}`)}`
  Object.assign(canvas, { width: 640, height: 480 })
  // The hue goes round at 360: the first picture has 77, the fifth 385, which is the same as 25.
  context.fillStyle = `hsl(${drawn * 77} 60% 40%)`
  context.fillRect(0, 0, 640, 480)
  context.fillStyle = 'white'
  context.font = '48px sans-serif'
  context.fillText(`${drawn}: ${new Date().toLocaleTimeString()}`, 40, 240)
  return canvas.toDataURL('image/jpeg')
}

/** Opens the browser's file chooser; on a phone that is its camera. */
export const choosePicture = (): Promise<string> =>
  new Promise((resolve, reject) => {
    const input = document.createElement('input')
    input.type = 'file'
    input.accept = 'image/*'
    input.capture = 'environment'
    // Without this the promise would stay open when the chooser is closed with nothing chosen.
    input.oncancel = () => reject(new Cancelled())
    input.onchange = () => {
      const [file] = input.files ?? []
      if (file) toDataUrl(file).then(resolve, reject)
      else reject(new Cancelled())
    }
    input.click()
  })

const toDataUrl = (file: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(file)
  })
