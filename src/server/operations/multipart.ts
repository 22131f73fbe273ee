import { dataUrlToBytes } from '../../util/dataUrl'

/** A record and a file in one request. */
export function withFile(partName: string, record: object, dataUrl: string, fileName: string): FormData {
  const form = new FormData()
  form.append(partName, new Blob([JSON.stringify(record)], { type: 'application/json' }))
  form.append('file', new Blob([dataUrlToBytes(dataUrl)]), fileName)
  return form
}
