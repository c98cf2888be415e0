import { Capacitor, registerPlugin } from '@capacitor/core'

/**
 * What the native shell around the web view offers; `native` is absent in a browser.
 * Tests imitate an Android shell by putting `androidBridge` and `Capacitor.nativePromise` on the window before the
 * page loads.
 */
export const native: NativeShell | undefined = Capacitor.isNativePlatform() ? nativeShell() : undefined

export interface NativeShell {
  readonly platform: string
  /** Calls `pressed` for each press of the hardware back key, until the returned function is called. */
  onBackKey(pressed: () => void): () => void
  exitApp(): void
  hideSplash(): Promise<void>
  lockLandscape(): Promise<void>
  unlockOrientation(): Promise<void>
  readonly bars: BarsPlugin
  readonly gallery: GalleryPlugin
  readonly fingerprint: FingerprintPlugin
  readonly google: GooglePlugin
}

interface BarsPlugin {
  ocultarBarras(): Promise<void>
  mostrarBarras(): Promise<void>
}

interface GalleryPlugin {
  /** `datos` is the file in base 64. */
  guardar(file: { datos: string; nombre: string; tipo: string }): Promise<{ ruta: string }>
  compartir(share: {
    archivos: { datos: string; nombre: string; tipo: string }[]
    texto?: string
    asunto?: string
  }): Promise<void>
}

interface FingerprintPlugin {
  disponible(): Promise<{ ok: boolean }>
  verificar(texts: { titulo: string; subtitulo: string }): Promise<{ ok: boolean }>
}

interface GooglePlugin {
  signInWithGoogle(): Promise<{ credential?: { idToken?: string } | null }>
  signOut(): Promise<void>
}

function nativeShell(): NativeShell {
  const app = registerPlugin<{
    addListener(name: 'backButton', heard: () => void): Promise<{ remove(): Promise<void> }>
    exitApp(): Promise<void>
  }>('App')
  const splash = registerPlugin<{ hide(options: { fadeOutDuration: number }): Promise<void> }>('SplashScreen')
  const orientation = registerPlugin<{
    lock(options: { orientation: 'landscape' }): Promise<void>
    unlock(): Promise<void>
  }>('ScreenOrientation')
  return {
    platform: Capacitor.getPlatform(),
    onBackKey(pressed) {
      const listener = app.addListener('backButton', pressed)
      return () => void listener.then(handle => handle.remove())
    },
    exitApp: () => void app.exitApp(),
    hideSplash: () => splash.hide({ fadeOutDuration: 200 }),
    lockLandscape: () => orientation.lock({ orientation: 'landscape' }),
    unlockOrientation: () => orientation.unlock(),
    bars: registerPlugin<BarsPlugin>('Pantalla'),
    gallery: registerPlugin<GalleryPlugin>('Galeria'),
    fingerprint: registerPlugin<FingerprintPlugin>('Biometria'),
    google: registerPlugin<GooglePlugin>('FirebaseAuthentication'),
  }
}
