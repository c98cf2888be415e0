import { ASSETS } from '../../model/assets.ts'
import { appVersion } from '../help/version-news.ts'

export function AboutPage() {
  return (
    <div className="about">
      <img className="logo" src={ASSETS.exportacionBlanco} alt="VELMAR | TESEL · Apps para entrenadores" />
      <p>
        <b>La pizarra del portero.</b> Versión {appVersion}.
      </p>
      <p>Funciona sin conexión y sin cuenta: todo se guarda en este dispositivo.</p>
      <p>Es la pizarra de VELMAR: las pizarras se podrán llevar a los ejercicios de VELMAR | Norba.</p>
      <img width="72" height="72" src={ASSETS.iconoCarga} alt="Icono de VELMAR Tesel" />
    </div>
  )
}
