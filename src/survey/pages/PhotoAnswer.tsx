/*
 * Lets the driver take a photo and hands its content to the parent as a string, which also serves
 * as the source of the preview. A tap runs camera, thumbnail and file reading in turn, with the
 * button busy until the result is known.
 */
import IconCamera from '@tabler/icons-react/icons/IconCamera'
import { useState } from 'react'
import { useIntl } from 'react-intl'
import { useApp } from '../../calls/AppContext'
import { Button } from '../../kit/Button'
import {
  CAMERA,
  CAMERA_GET_PICTURE_FUNCTION,
  FILE_OPEN_FILE_FUNCTION,
  FILE_READ,
  THUMBNAIL_FUNCTION,
  THUMBNAIL_PLUGIN,
} from '../../platform/phone/calls'
import type { Phone } from '../../platform/phone/phone'
import styles from './QuestionView.module.css'

/** Small enough to travel with the answers. */
const SIZE = { folderName: 'velmora', quality: 70, width: 800, height: 600 }

async function takePicture(phone: Phone) {
  const taken = await phone.call(CAMERA, CAMERA_GET_PICTURE_FUNCTION, {})
  if (taken.status !== 'succeeded') return taken
  // A failed thumbnail doesn't lose the photo: the full-size file from the camera is read instead.
  const small = await phone.call(THUMBNAIL_PLUGIN, THUMBNAIL_FUNCTION, {
    options: { ...SIZE, uri: taken.data },
  } as never)
  const filePath = small.status === 'succeeded' ? String(small.data) : taken.data
  return phone.call(FILE_READ, FILE_OPEN_FILE_FUNCTION, { filePath })
}

interface PhotoAnswerProps {
  readonly value: string
  readonly onChange: (picture: string) => void
  readonly onFail: () => void
}

export function PhotoAnswer({ value, onChange, onFail }: PhotoAnswerProps) {
  const { formatMessage } = useIntl()
  const { phone } = useApp()
  const [isBusy, setIsBusy] = useState(false)
  const take = async () => {
    setIsBusy(true)
    const picture = await takePicture(phone)
    setIsBusy(false)
    // A photo that was read but came back empty counts as a failure, while a cancelled one changes
    // nothing and reports nothing.
    if (picture.status === 'succeeded' && picture.data) onChange(picture.data)
    else if (picture.status !== 'cancelled') onFail()
  }
  return (
    <>
      {value && <img className={styles.picture} src={value} alt="" />}
      <Button
        label={formatMessage({ id: 'pod.photo' })}
        icon={<IconCamera />}
        isBusy={isBusy}
        isBlock
        onTap={take}
      />
    </>
  )
}
