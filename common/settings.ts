/** The local cloud's port, if the dev server or a test has set it on the page. */
const localCloudPort = (globalThis as { velmarCloudPort?: number }).velmarCloudPort

/**
 * What is decided when the app is built, from environment variables (see `.env.example`).
 * Without the cloud project's keys the app works with the local cloud.
 */
export const settings = {
  cloud: cloudProject(),
  /** The product's site, without a slash at its end; links to it are hidden while it is empty. */
  site: text('VITE_SITE').replace(/\/+$/, ''),
  /** Where "Informar de un problema" writes to; hidden while it is empty. */
  supportEmail: text('VITE_SUPPORT_EMAIL'),
  /** The address of a search on a map; the place searched for is appended. */
  mapSearch: text('VITE_MAP_SEARCH') || 'https://www.google.com/maps/search/?api=1&query=',
  /** Public OpenStreetMap services that need no key: they find an address's position, suggest addresses and show a map. */
  geocoder: text('VITE_GEOCODER') || 'https://nominatim.openstreetmap.org',
  placeSuggestions: text('VITE_PLACE_SUGGESTIONS') || 'https://photon.komoot.io',
  mapFrame: text('VITE_MAP_FRAME') || 'https://www.openstreetmap.org/export/embed.html',
} as const

interface CloudProject {
  apiKey: string
  authDomain: string
  projectId: string
  storageBucket: string
  messagingSenderId: string
  appId: string
  /** The local cloud's address; absent for a hosted project. */
  local?: string
}

function cloudProject(): CloudProject {
  const apiKey = text('VITE_CLOUD_API_KEY')
  // Tests set a port: they run the same build as coaches do, but must never reach the hosted service.
  if (apiKey && !localCloudPort)
    return {
      apiKey,
      authDomain: text('VITE_CLOUD_AUTH_DOMAIN'),
      projectId: text('VITE_CLOUD_PROJECT_ID'),
      storageBucket: text('VITE_CLOUD_STORAGE_BUCKET'),
      messagingSenderId: text('VITE_CLOUD_SENDER_ID'),
      appId: text('VITE_CLOUD_APP_ID'),
    }
  // The device's copy of the data is named after the project, so local data need a project name of their own.
  return {
    apiKey: 'local',
    authDomain: 'local.invalid',
    projectId: 'demo-local',
    storageBucket: '',
    messagingSenderId: '',
    appId: 'local',
    local: localCloudAddress(),
  }
}

/** Uses the page's own host, so that a phone on the same network reaches the local cloud, too. */
function localCloudAddress(): string {
  return `http://${globalThis.location?.hostname ?? '127.0.0.1'}:${localCloudPort ?? 9190}`
}

function text(name: string): string {
  return (import.meta.env?.[name] as string | undefined)?.trim() ?? ''
}
