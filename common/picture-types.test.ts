import { expect, test, vi } from 'vitest'

test.each([
  ['Android', '16.0.0', /^image\/\*,./],
  ['Android', '12.0.0', /^image\/\*$/],
  ['macOS', '15.0.0', /^image\/\*$/],
])(
  'fields for pictures accept another type, too, where Chrome would offer no camera: %s %s',
  async (platform, platformVersion, types) => {
    vi.resetModules()
    vi.stubGlobal('navigator', {
      userAgentData: { getHighEntropyValues: async () => ({ platform, platformVersion }) },
    })
    const { pictureTypes } = await import('./picture-types.ts')
    expect(pictureTypes()).toMatch(types)
  },
)
