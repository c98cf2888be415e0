import { expect, test } from 'vitest'
import { shownClub } from '../../core/teams/club-services.ts'
import { categoriesLabel, clubFieldNames, minutesText } from './session-texts.ts'

test.each([
  [0, '0 min'],
  [45, '45 min'],
  [60, '60 min (1 h)'],
  [61, '61 min (1 h 1 min)'],
  [95, '95 min (1 h 35 min)'],
])('%i minutes read "%s"', (minutes, text) => expect(minutesText(minutes)).toBe(text))

test.each([
  [[], 'Categorías'],
  [['Bajo palos › Blocaje'], 'Bajo palos'],
  [['Bajo palos › Blocaje', 'Bajo palos › Caídas', 'Juego aéreo'], 'Bajo palos +1'],
])('the button for %j says "%s"', (categories, label) => expect(categoriesLabel(categories)).toBe(label))

test('a field named like the stadium is offered once, in its place among the fields', () => {
  const field = (n: string) => ({ n, s: '', m: '', gk: false })
  shownClub.setState({ info: { cp: [field('Campo 2'), field(' Robledal '), field('')], en: 'Robledal' } })
  expect(clubFieldNames()).toEqual(['Campo 2', 'Robledal'])
})
