import IconCamera from '@tabler/icons-react/icons/IconCamera'
import IconCheck from '@tabler/icons-react/icons/IconCheck'
import { useIntl } from 'react-intl'
import { ActionButton } from '../../frame/ActionButton'
import { PageWithToolbars } from '../../frame/PageWithToolbars'
import { Button } from '../../kit/Button'
import { Card, Cards } from '../../kit/Card'
import { PhotoStrip } from '../../kit/PhotoStrip'
import { TextArea } from '../../kit/TextArea'
import { bind } from '../../store/bind'
import type { Now } from '../../store/state'
import { changeAlbumDescription, sendPhotos } from './actions'
import { takePicture } from './album'
import { getPhotoPlace, getSelectedPhotos } from './selectors'
import { usePictures } from './usePictures'

const LONGEST_DESCRIPTION = 250
const NONE: readonly string[] = []

const describe =
  (text: string) =>
  ({ state }: Now) => {
    const { routeId, stopId } = getPhotoPlace(state)
    return changeAlbumDescription(text, routeId, stopId)
  }

/** The photos of the stop that is being served, or of the route. */
export const PhotoAlbumPage = bind(
  { album: getSelectedPhotos },
  { describe, takePicture: () => takePicture(true), sendPhotos },
)(({ album: { thumbnails = NONE, description = '', created }, describe, takePicture, sendPhotos }) => {
  const { formatMessage } = useIntl()
  const pictures = usePictures(thumbnails)
  return (
    <PageWithToolbars
      title={formatMessage({ id: 'photogallery.title' })}
      bottomBarItemsCenter={
        <Button
          id="PhotoAlbumPage-takePicture"
          variant="flat"
          label={formatMessage({ id: 'pod.photo' })}
          icon={<IconCamera />}
          onTap={takePicture}
        />
      }
      bottomBarItemsRight={
        <ActionButton
          id="submit"
          label={formatMessage({ id: 'message.submit' })}
          icon={<IconCheck />}
          action={sendPhotos}
        />
      }
    >
      <PhotoStrip label={formatMessage({ id: 'photogallery.title' })} photos={pictures} />
      <Cards>
        <Card>
          <TextArea
            label={formatMessage({ id: 'description' })}
            maxLength={LONGEST_DESCRIPTION}
            readOnly={created}
            value={description}
            onChange={describe}
          />
        </Card>
      </Cards>
    </PageWithToolbars>
  )
})
