import { createContext, use } from 'react'
import type { NavigationEntry } from '../ui/navigation'

/** The open page around a component; nothing around dialogs and the side menu. */
export const PageEntry = createContext<NavigationEntry | undefined>(undefined)

export const usePageEntry = () => use(PageEntry)
