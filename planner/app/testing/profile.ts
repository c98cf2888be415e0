import type { MemoryServer } from '../../core/cloud/memory-client.ts'
import { profilesDocument, profilesPath } from '../../core/profile/account-docs.ts'
import { ADMIN, TREE, UID } from './planner.ts'

/** For tests: a small profile with something of everything. */
export function fillProfile(server: MemoryServer): void {
  const write = (path: string, document: object) => server.write(`${TREE}/${path}`, document)
  server.write(profilesPath(UID), profilesDocument({ list: [ADMIN], cats: [] }))

  const season = { t: '2025-26', ta: '2025-07-01', tb: '2026-06-30' }
  const past = { t: '2024-25', ta: '2024-07-01', tb: '2025-06-30', s: [], ms: [] }
  const s = [{ d: [0], a: '18:00', b: '', c: 'Norte', m: [] }]
  const gr = ['Juvenil', 'Cadete'].map((n, k) => {
    const ms = [1, 2].map(month => {
      const [a, b] = [`2026-0${month}-01`, `2026-0${month}-25`]
      return { id: `m${k}${month}`, n: `Mes ${month}`, a, b, c: '#bfd9f2', gen: true }
    })
    return { id: `q${k}`, n, m: 'F11', p: '', k, ...season, s, ms, off: ['2026-04-10'] }
  })
  write('opts/equipos', { gr })
  write('opts/eqclub', { eq: [] })
  write('opts/temporadas', { eq: { Juvenil: [past] } })
  for (const { id } of gr) {
    const ct = ['Ana', 'Luis', 'Eva'].map(n => ({ n, r: 'Delegado' }))
    write(`opts/eqx_${id}`, { kits: [{ n: 'Primera' }, { n: 'Segunda' }], ct })
  }
  const club = { name: 'Club', logo: 'data:image/png;base64,AA', c1: '#C62828', c2: '#1565C0' }
  write('opts/club', { v: 3, club, info: { sg: 'CB', cp: [{ n: 'Norte' }, { n: 'Sur' }] } })

  const fold = { tr: [{ id: 'ft', name: 'Míos' }], ex: [{ id: 'fx', name: 'Centros' }] }
  write('opts/lists', { fold, fmap: { 'tr:s3': 'ft', 'ex:x1': 'fx' } })
  for (const id of ['x1', 'x2', 'x3']) {
    const exercise = { name: id, type: 'principal', dur: 10 }
    write(`ex/${id}`, { ...exercise, savedAt: 1 })
    write(`exb/${id}`, { ...exercise, text: 'Blocar' })
  }
  for (const [i, id] of ['s1', 's2', 's3'].entries()) {
    write(`saved/${id}`, { name: id, title: id, count: 3, total: 30, savedAt: i + 1, cx: 0, tmin: {} })
    for (const [ord, block] of ['a', 'b', 'c'].entries())
      write(`saved/${id}/blocks/${block}`, { name: id + block, type: 'principal', dur: 10, ord, xid: 'x1' })
    if (i < 2) write(`cal/p${i}`, { tid: id, team: 'Juvenil', date: `2026-0${i + 1}-10`, ts: '18:00' })
  }
  write('wk/Juvenil|2026-03-02', { goal: 'Blocar\nSaltar' })
}
