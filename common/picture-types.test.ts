import { expect, test, vi } from 'vitest'

test.each([
  ['Android', '16.0.0', /^image\/\*,./],
  ['Android', '12.0.0', /^image\/\*$/],
  ['macOS', '15.0.0', /^image\/\*$/],
])(
  'on %s %s, a field for pictures accepts %s, as Chrome may leave out the camera',
  async (platform, platformVersion, types) => {
    vi.resetModules()
    vi.stubGlobal('navigator', {
      userAgentData: { getHighEntropyValues: async () => ({ platform, platformVersion }) },
    })
    const { pictureTypes } = await import('./picture-types.ts')
    expect(pictureTypes()).toMatch(types)
  },
)
