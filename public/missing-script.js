// Without its script a page stays empty: the network failed, or the browser had kept the page from before an update, when the
// server had another script. So it loads anew as soon as the server answers; less often if that didn't help.
addEventListener(
  'error',
  async ({ target }) => {
    if (target.type !== 'module') return
    const pause = performance.getEntriesByType('navigation')[0]?.type === 'reload' ? 15_000 : 2000
    let answer
    do {
      await new Promise(resolve => setTimeout(resolve, pause))
      answer = await fetch(location.href, { cache: 'reload' }).catch(() => undefined)
    } while (!answer?.ok)
    location.reload()
  },
  true,
)
