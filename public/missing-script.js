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
// server had another script. So it loads anew as soon as the server has the page with all its files.
addEventListener(
  'error',
  async ({ target }) => {
    if (target.type !== 'module') return

    // While a phone changes from one network to another, a request may never be answered.
    const request = url => fetch(url, { cache: 'no-cache', signal: AbortSignal.timeout(20_000) })

    const serverHasAllFiles = async () => {
      const page = await (await request(location.href)).text()
      // Fails where another page answers, like the login of a public Wi-Fi: that has no such files.
      const answers = await Promise.all(page.match(/[./]+assets\/[^"]+/g).map(request))
      // For a file that it doesn't have yet, a server may answer with a page.
      return answers.every(({ ok, headers }) => ok && !headers.get('content-type')?.startsWith('text/html'))
    }

    do await new Promise(resolve => setTimeout(resolve, 3000))
    while (!(await serverHasAllFiles().catch(() => false)))
    location.reload()
  },
  true,
)
