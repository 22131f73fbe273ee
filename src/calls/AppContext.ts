import { createContext, use } from 'react'
import type { Services } from './services'

/** What components need of the world outside the store. */
type AppServices = Pick<Services, 'build' | 'clock' | 'phone' | 'reports'>

export const AppContext = createContext<AppServices | undefined>(undefined)

export function useApp(): AppServices {
  const services = use(AppContext)
  if (!services) throw new Error('There is no AppContext around this component')
  return services
}
