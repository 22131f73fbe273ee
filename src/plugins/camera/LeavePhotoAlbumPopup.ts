import { createTextDialog } from '../../frame/TextDialog'
import { leavePhotoAlbumPopupActions, popNavigation } from '../../ui/actions'
import { sendPhotos } from './actions'

const close = leavePhotoAlbumPopupActions.closePopUp()

/** A quick tap on the main button sends them: the others would go with the route. */
export const LeavePhotoAlbumPopup = createTextDialog({
  text: 'prompt.photo.album.popup',
  positive: { label: 'prompt.photo.album.popup.no', send: [sendPhotos(), close] },
  negative: { label: 'prompt.photo.album.popup.yes', send: [close, popNavigation()] },
})
