import { useState } from 'react'
import './season-range-slider.css'
import { counted } from '../../core/base/text.ts'
import { dayLabel, todayIso } from '../../core/time/dates.ts'
import { dayNumber, dayToIso } from '../../core/time/day-numbers.ts'
import { dayCount, holdsDay, monthCells, movedSeason, percentAt, rangeOf, sliderWindow } from './day-scale.ts'
import { DayHandle, DayTrack, HandleHint, Scale } from './day-track.tsx'

interface SeasonRangeSliderProps {
  start: string
  end: string
  onChange: (start: string, end: string) => void
}

export function SeasonRangeSlider({ start, end, onChange }: SeasonRangeSliderProps) {
  const season = rangeOf(start, end)
  const [shown, setShown] = useState(() => sliderWindow(season))
  const track = sliderWindow(season, shown)
  if (track !== shown) setShown(track)
  const today = dayNumber(todayIso())
  const weeks = Math.max(1, Math.round(dayCount(season) / 7))
  const [left, right] = [percentAt(track, season.first), percentAt(track, season.last)]

  const handle = (part: 'start' | 'end', label: string, day: number) => (
    <DayHandle
      label={label}
      track={track}
      day={day}
      text={dayLabel(day)}
      className={`day-grip season-slider-${part}`}
      style={{ left: `${percentAt(track, day)}%` }}
      onGrab={() => days => {
        const { first, last } = movedSeason(season, part, days, track)
        onChange(dayToIso(first), dayToIso(last))
      }}
    />
  )

  return (
    <div className="day-control">
      <Scale {...track} cellsOf={monthCells} minLabelWidth={3} />
      <DayTrack track={track} today={today} height={52}>
        <div className="season-slider-band" style={{ left: `${left}%`, width: `${right - left}%` }}>
          <span>{counted(weeks, 'semana', 'semanas')}</span>
        </div>
        {handle('start', 'Inicio de la temporada', season.first)}
        {handle('end', 'Fin de la temporada', season.last)}
      </DayTrack>
      <div className="day-hints">
        {holdsDay(track, today) && (
          <p>
            ▎Raya: hoy
            {holdsDay(season, today) && ` (semana ${Math.floor((today - season.first) / 7) + 1})`}
          </p>
        )}
        <HandleHint>Arrastra los tiradores para cambiar el inicio y el fin</HandleHint>
      </div>
    </div>
  )
}
