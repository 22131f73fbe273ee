import { createContext, type ReactNode } from 'react'

/** The menu at the bottom left of every page. It offers what all rooms have, so it comes from above. */
export const BottomMenuPlace = createContext<ReactNode>(null)
