import { createRoot } from 'react-dom/client'
import { Gallery } from './Gallery'

// Served by `npx vite` at /gallery.html, and no part of the app that is built.
const root = document.getElementById('root')
if (root) createRoot(root).render(<Gallery />)
