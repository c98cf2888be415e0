/** The local cloud's port, if the dev server or a test has set it on the page. */
const namedPort = (globalThis as { velmarCloudPort?: number }).velmarCloudPort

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
  /** Open services over OpenStreetMap, without keys: an address's position, suggestions for one, and a map to embed. */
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
  // Tests run the same build as coaches do, and must never reach the coaches' cloud.
  if (apiKey && !namedPort)
    return {
      apiKey,
      authDomain: text('VITE_CLOUD_AUTH_DOMAIN'),
      projectId: text('VITE_CLOUD_PROJECT_ID'),
      storageBucket: text('VITE_CLOUD_STORAGE_BUCKET'),
      messagingSenderId: text('VITE_CLOUD_SENDER_ID'),
      appId: text('VITE_CLOUD_APP_ID'),
    }
  // The device's copy of the data is named after the project: local data get a name of their own.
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

/** A phone on the same network reaches the page and the cloud by one host. */
function localCloudAddress(): string {
  return `http://${globalThis.location?.hostname ?? '127.0.0.1'}:${namedPort ?? 9190}`
}

function text(name: string): string {
  return (import.meta.env?.[name] as string | undefined)?.trim() ?? ''
}
