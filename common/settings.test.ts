import { afterEach, expect, test, vi } from 'vitest'

afterEach(() => {
  vi.unstubAllEnvs()
  vi.unstubAllGlobals()
})

test('a build for the hosted service uses the local cloud if a test has set its port', async () => {
  const cloud = async () => {
    vi.resetModules()
    return (await import('./settings.ts')).settings.cloud
  }
  vi.stubEnv('VITE_CLOUD_API_KEY', 'key')
  vi.stubEnv('VITE_CLOUD_PROJECT_ID', 'hosted')
  expect(await cloud()).toMatchObject({ apiKey: 'key', projectId: 'hosted' })
  expect(await cloud()).not.toHaveProperty('local')
  vi.stubGlobal('velmarCloudPort', 4242)
  expect(await cloud()).toMatchObject({ projectId: 'demo-local', local: 'http://127.0.0.1:4242' })
})
