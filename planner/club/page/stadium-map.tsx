import { useEffect } from 'react'
import { useStore } from 'zustand'
import './stadium-map.css'
import { Button } from '../../shell/controls/button.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import { geocodeAddress, geocodeCache, openMapSearch } from './address-lookup.ts'
import { mapFrameUrl, parsePosition, positionText } from './addresses.ts'

const NOTICES = {
  empty: 'El mapa aparecerá aquí cuando escribas la dirección.',
  invalid: 'Ubicación no válida.',
  searching: 'Buscando ubicación…',
  unknown: 'No se ha encontrado esa dirección en el mapa.',
  failed:
    'No se ha podido cargar el mapa: la conexión con el servicio de mapas está bloqueada o no hay internet.',
} as const

/** The stadium at its `stored` position, or else where the query `q` is found. */
export function StadiumMap({ q, stored }: { q: string; stored: string | undefined }) {
  const given = stored ? (parsePosition(stored) ?? 'invalid') : q ? parsePosition(q) : 'empty'
  const found = useStore(geocodeCache, cache => cache.get(q))
  const needsLookup = !given
  useEffect(() => {
    if (needsLookup) geocodeAddress(q)
  }, [needsLookup, q])

  const place = given ?? found ?? 'searching'
  const isFound = typeof place !== 'string'
  return (
    <div className="kmapw stadium-map">
      {isFound ? (
        // The key makes a new frame for each position: a new URL in the same frame would add to the browser's history.
        <iframe key={positionText(place)} title="Mapa del estadio" loading="lazy" src={mapFrameUrl(place)} />
      ) : (
        <p role="status">
          <Icon k="pn" z={30} />
          {NOTICES[place]}
        </p>
      )}
      {place !== 'empty' && place !== 'invalid' && (
        <Button onClick={() => openMapSearch(isFound ? positionText(place) : q)}>Abrir en Google Maps</Button>
      )}
    </div>
  )
}
