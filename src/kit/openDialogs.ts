import { createContext, useContext, useEffect, useEffectEvent } from 'react'

/** The dialogs on the screen, the latest on top. */
export interface OpenDialogs {
  /** Gives back how to take it away again. */
  add(goBack: () => void): () => void
  /** For the phone's back button: leaves the dialog on top. Tells whether there is one, even if it stays. */
  goBack(): boolean
}

export function createOpenDialogs(): OpenDialogs {
  const dialogs = new Set<{ readonly goBack: () => void }>()
  return {
    add(goBack) {
      const dialog = { goBack }
      dialogs.add(dialog)
      return () => dialogs.delete(dialog)
    },
    goBack() {
      const latest = [...dialogs].at(-1)
      latest?.goBack()
      return latest !== undefined
    },
  }
}

export const OpenDialogsContext = createContext(createOpenDialogs())

/** Says what the back button does while the component is on the screen. On a page that's hidden it isn't. */
export function useBackButton(onBack: () => void) {
  const dialogs = useContext(OpenDialogsContext)
  const goBack = useEffectEvent(onBack)
  useEffect(() => dialogs.add(() => goBack()), [dialogs])
}
