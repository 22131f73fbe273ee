import type { ThumbnailOptions } from './calls'

/** The whole picture, just big enough to fill the wanted size. */
export async function shrinkPicture(picture: string, { width, height }: ThumbnailOptions) {
  const image = new Image()
  image.src = picture
  await image.decode()
  const scale = Math.min(1, Math.max(width / image.width, height / image.height))
  const canvas = document.createElement('canvas')
  canvas.width = image.width * scale
  canvas.height = image.height * scale
  canvas.getContext('2d')?.drawImage(image, 0, 0, canvas.width, canvas.height)
  return canvas
}
