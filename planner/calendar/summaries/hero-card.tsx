import type { ReactNode } from 'react'
import './hero-card.css'
import { ColourDot } from '../../shell/controls/colour-dot.tsx'
import { teamColour } from '../../shell/display/folder-look.ts'
import { percentOf, sum, type Tally } from '../model/tallies.ts'
import { dotted } from '../model/texts.ts'
import { ProgressBar } from './summary-card.tsx'

interface HeroCardProps {
  tally: Tally
  /** What the ring says to a screen reader. */
  label: string
  /** The ring shows the teams' shares, or else how much is prepared. */
  byTeam: boolean
  figures: readonly (readonly [value: ReactNode, name: string])[]
  /** The words after "4 de 6". */
  preparedWords: string
  /** What the last line says before it lists the practice fields. */
  footer?: string
}

/** The figures at the top of a summary. */
export function HeroCard({ tally, label, byTeam, figures, preparedWords, footer }: HeroCardProps) {
  const { slots, teams, fields } = tally
  // The `data-` attributes are for `CardGrid`.
  return (
    <section className="kcard ms2hero hero-card" data-sc="hero" data-sl="Resumen" data-min="2">
      <div className="hero-card-body">
        <Ring tally={tally} label={label} byTeam={byTeam} />
        <div className="hero-card-figures">
          {figures.map(([value, name]) => (
            <p key={name}>
              <b>{value}</b> {name}
            </p>
          ))}
          <p className="hero-card-prepared">
            <b>
              {tally.prepared} de {slots}
            </b>{' '}
            {preparedWords}
            <ProgressBar percent={percentOf(tally.prepared, slots)} label="Sesiones preparadas" />
          </p>
          <p className="hero-card-footer">
            {dotted(footer, fields.length && `Campos: ${fields.join(', ')}`)}
          </p>
        </div>
        {teams.length > 1 && (
          <ul className="hero-card-legend">
            {teams.map(({ team, slots }) => (
              <li key={team.id}>
                <ColourDot colour={teamColour(team)} />
                {team.n} · {slots}
              </li>
            ))}
          </ul>
        )}
      </div>
    </section>
  )
}

function Ring({
  tally: { slots, prepared, teams },
  label,
  byTeam,
}: Pick<HeroCardProps, 'tally' | 'label' | 'byTeam'>) {
  const circle = { cx: 62, cy: 62, r: 48, pathLength: slots }
  return (
    <svg className="hero-ring" viewBox="0 0 124 124" role="img" aria-label={label}>
      <g fill="none" strokeWidth={14} transform="rotate(-90 62 62)">
        <circle {...circle} stroke="var(--line)" />
        {byTeam ? (
          teams.map((share, at) => (
            <circle
              key={share.team.id}
              {...circle}
              stroke={teamColour(share.team)}
              strokeDasharray={`${share.slots} ${slots}`}
              strokeDashoffset={-sum(teams.slice(0, at), before => before.slots)}
            />
          ))
        ) : (
          <circle
            {...circle}
            className="hero-ring-prepared"
            // If nothing is prepared, a dot shows where the ring begins.
            strokeDasharray={`${prepared || slots / 3000} ${slots}`}
          />
        )}
      </g>
      <text x={62} y={66} className="hero-ring-number">
        {slots}
      </text>
      <text x={62} y={83}>
        {slots === 1 ? 'sesión' : 'sesiones'}
      </text>
    </svg>
  )
}
