import { isRecord } from '../../util/record'
import { inTime } from './handlers'
import type { FileEntry, Shell } from './shell'

const NOT_FOUND = 1
/** All that the driver does waits behind a queued photo. */
const LONGEST_READING_MS = 30_000

/** The files of the phone, by their addresses ("file:///…"). */
export function createFiles(shell: Shell) {
  const find = (address: string) =>
    new Promise<FileEntry>((ok, fail) => {
      if (!shell.resolveLocalFileSystemURL) throw new Error('This phone has no files')
      shell.resolveLocalFileSystemURL(address, ok, fail)
    })

  /** With an update the app's own folder may get another address: what was kept in it is still there. */
  const findKept = (address: string) =>
    find(address).catch(error => {
      const name = address.slice(address.lastIndexOf('/') + 1)
      return find(`${shell.cordova.file?.dataDirectory}${name}`).catch(() => {
        throw error
      })
    })

  const moveInto = async (folder: string, file: FileEntry) => {
    const target = await find(folder)
    const moved = await new Promise<FileEntry>((ok, fail) => file.moveTo(target, file.name, ok, fail))
    return moved.nativeURL
  }

  const toDataUrl = (file: Blob) =>
    new Promise<string>((ok, fail) => {
      const reader = new shell.FileReader()
      reader.onload = () => ok(String(reader.result))
      reader.onerror = () => fail(reader.error)
      reader.readAsDataURL(file)
    })

  return {
    /** Moves a file out of the folder that the phone clears when it needs room. Gives its new address. */
    async keep(address: string): Promise<string> {
      const { externalRootDirectory, dataDirectory } = shell.cordova.file ?? {}
      if (!shell.resolveLocalFileSystemURL || !dataDirectory) return address
      const file = await find(address)
      if (!externalRootDirectory) return moveInto(dataDirectory, file)
      return moveInto(externalRootDirectory, file).catch(() => moveInto(dataDirectory, file))
    },

    /** Makes a file in the app's own folder. Gives its address. */
    async store(name: string, content: Blob): Promise<string> {
      const folder = await find(shell.cordova.file?.dataDirectory ?? '')
      const file = await new Promise<FileEntry>((ok, fail) =>
        folder.getFile(name, { create: true }, ok, fail),
      )
      await new Promise<void>((ok, fail) =>
        file.createWriter(writer => {
          writer.onerror = fail
          writer.onwriteend = ok
          writer.write(content)
        }, fail),
      )
      return file.nativeURL
    },

    /** The content as a data URL. A file that is gone is empty: nobody will ever find it again. */
    async read(address: string): Promise<string> {
      const reading = findKept(address)
        .then(entry => new Promise<Blob>((ok, fail) => entry.file(ok, fail)))
        .then(toDataUrl)
      try {
        return await inTime(reading, LONGEST_READING_MS, 'No file in time')
      } catch (error) {
        if (isRecord(error) && error.code === NOT_FOUND) return ''
        throw error
      }
    },

    async remove(address: string): Promise<void> {
      try {
        const entry = await findKept(address)
        await new Promise<void>((ok, fail) => entry.remove(ok, fail))
      } catch {
        throw new Error(`Failed to delete file: ${address}`)
      }
    },
  }
}
