/** In a browser, keeps the files of the built app, so that it opens without a network. */
export function registerServiceWorker(): void {
  if (!import.meta.env.PROD || !('serviceWorker' in navigator)) return
  navigator.serviceWorker.register('/sw.js').catch(() => {
    // The app works without it as long as there is a network.
  })
}
