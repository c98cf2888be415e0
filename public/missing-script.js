// A browser that refuses this expression refuses the app's scripts, too: Safari does until 16.4.
try {
  // biome-ignore lint/complexity/useRegexLiterals: with a literal, such a browser would refuse this script, too
  RegExp('(?<!a)')
} catch {
  addEventListener('DOMContentLoaded', () => {
    document.getElementById('app').innerHTML = `<p style="margin: 40vh 20px; text-align: center">
      Este navegador es demasiado antiguo.<br>En iPhone y iPad hace falta iOS 16.4 o posterior.</p>`
  })
  // Such browsers may report a refused script as a missing one, for which the page would load anew below.
  addEventListener('error', event => event.stopImmediatePropagation(), true)
}

// Without its script a page stays empty: the network failed, or the browser had kept the page from before an update, when the
// server had another script. So it loads anew as soon as the server has the page with all its files; less often if that didn't
// help.
addEventListener(
  'error',
  async ({ target }) => {
    if (target.type !== 'module') return
    let pause = performance.getEntriesByType('navigation')[0]?.type === 'reload' ? 15_000 : 2000

    const isOnline = async () => {
      const answer = await fetch(location.href, { cache: 'reload' })
      // There is a network, so what is still missing may take a while.
      pause = 15_000
      const page = new DOMParser().parseFromString(await answer.text(), 'text/html')
      const files = [...page.querySelectorAll('script[src], link[rel=modulepreload], link[rel=stylesheet]')]
      const found = await Promise.all(files.map(({ src, href }) => hasFile(src ?? href)))
      return answer.ok && files.length > 0 && found.every(Boolean)
    }

    // For a file that isn't online yet, some servers answer with a page, and browsers may keep that answer for a year.
    const hasFile = async url => isFile(await fetch(url)) || isFile(await fetch(url, { cache: 'reload' }))
    const isFile = ({ ok, headers }) => ok && !headers.get('content-type')?.startsWith('text/html')

    do await new Promise(resolve => setTimeout(resolve, pause))
    while (!(await isOnline().catch(() => false)))
    location.reload()
  },
  true,
)
