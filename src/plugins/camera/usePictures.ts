import { useEffect, useState } from 'react'
import { useApp } from '../../calls/AppContext'
import { FILE_OPEN_FILE_FUNCTION, FILE_READ } from '../../platform/phone/calls'

/** What the files of the phone hold, as addresses that an image can show, as far as they have been read. */
export function usePictures(paths: readonly string[]): readonly string[] {
  const { phone } = useApp()
  const [pictures, setPictures] = useState<ReadonlyMap<string, string>>(new Map())
  useEffect(() => {
    const path = paths.find(path => !pictures.has(path))
    if (path === undefined) return
    let isOver = false
    phone.call(FILE_READ, FILE_OPEN_FILE_FUNCTION, { filePath: path }).then(answer => {
      if (!isOver)
        setPictures(new Map([...pictures, [path, answer.status === 'succeeded' ? answer.data : '']]))
    })
    return () => {
      isOver = true
    }
  }, [phone, paths, pictures])
  return paths.flatMap(path => pictures.get(path) || [])
}
