import { session } from '../../model/session.ts'
import type { ThemeKey } from '../../model/types.ts'
import { useRev } from '../../model/ui-store.ts'
import { LegendPicker, Segments, Switch } from '../controls/controls.tsx'
import { profileOptions } from '../export/options.ts'
import { changeProfile } from '../profile.ts'

/** How exported pictures look, unless the coach chooses something else for a single one. */
export function ExportPage() {
  useRev()
  const { bg, header, legend, legPos, measures, hidden, zoom } = profileOptions()
  return (
    <>
      <p className="hint">
        {session.embed
          ? 'Valen para las pizarras de todos tus ejercicios y para sus fotos en Norba, salvo lo que hayas cambiado desde «Exportar» en alguno. La foto de una pizarra ya guardada cambia cuando entras en ella y la vuelves a guardar.'
          : 'Es lo que sale marcado al abrir Exportar; allí puedes cambiarlo para una imagen concreta.'}
      </p>
      <h4>Fondo de la imagen</h4>
      <Segments<ThemeKey>
        label="Fondo de la imagen"
        options={[
          ['dark', 'Campo verde'],
          ['light', 'Fondo claro (imprimir)'],
        ]}
        value={bg === 'light' ? 'light' : 'dark'}
        onChange={exportBg => changeProfile({ exportBg })}
      />
      <h4>Encuadre y contenido</h4>
      <Switch
        text="Acercar a la jugada"
        hint="Acerca la imagen a la zona donde está lo dibujado."
        on={zoom}
        onChange={exportZoom => changeProfile({ exportZoom })}
      />
      <Switch
        text="Cabecera con título, club y escudo"
        on={header}
        onChange={exportHeader => changeProfile({ exportHeader })}
      />
      <Switch
        text="Leyenda de flechas"
        on={legend}
        onChange={exportLegend => changeProfile({ exportLegend })}
      />
      <Switch
        text="Medidas (cotas, áreas y diámetros)"
        on={measures}
        onChange={exportMeasures => changeProfile({ exportMeasures })}
      />
      <Switch
        text="Mostrar objetos ocultos en Capas"
        on={hidden}
        onChange={exportHidden => changeProfile({ exportHidden })}
      />
      <h4>Dónde va la leyenda</h4>
      <LegendPicker position={legPos} onChange={exportLegPos => changeProfile({ exportLegPos })} />
    </>
  )
}
