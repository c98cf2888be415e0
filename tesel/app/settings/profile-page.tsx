import { pictureTypes } from '../../../common/picture-types.ts'
import { boardContext } from '../../model/context.ts'
import { session } from '../../model/session.ts'
import { useRev } from '../../model/ui-store.ts'
import { changeProfile } from '../profile.ts'
import { removeCrest, removeCrestBackground, restoreCrestBackground, uploadCrest } from './crest.ts'
import { pickFile } from './pick-file.ts'

/** The coach's name, club and crest for exported pictures. In the planner's frame they come from the planner. */
export function ProfilePage() {
  useRev()
  const { name, club } = session.profile
  return (
    <>
      {!session.embed && (
        <>
          <h3>Tu perfil en este dispositivo</h3>
          <p className="hint">
            Sin cuenta ni contraseña. Se usa en la cabecera de las imágenes que exportas y en la tarjeta de
            Ajustes.
          </p>
          <label className="labelled">
            Nombre del entrenador
            <input
              className="field"
              maxLength={40}
              placeholder="Ej.: Marta Ruiz"
              autoComplete="off"
              value={name}
              onChange={event => changeProfile({ name: event.target.value })}
            />
          </label>
          <label className="labelled">
            Club o equipo
            <input
              className="field"
              maxLength={50}
              placeholder="Ej.: C.D. Robledal · Cadete A"
              autoComplete="off"
              value={club}
              onChange={event => changeProfile({ club: event.target.value })}
            />
          </label>
          <CrestBox />
        </>
      )}
      <h3>Así sale al exportar</h3>
      <p className="hint">Cabecera de la imagen: escudo, título de la pizarra y debajo «club · nombre».</p>
      <HeaderPreview />
      {session.embed && <p className="hint">Estos datos son los de tu perfil y tu club en Norba.</p>}
    </>
  )
}

function CrestBox() {
  const { crest, crestOrig } = session.profile

  async function upload(): Promise<void> {
    const file = await pickFile(pictureTypes())
    if (file) await uploadCrest(file)
  }

  return (
    <div className="crest-box">
      <div className="crest-frame">{crest ? <img src={crest} alt="Escudo" /> : 'Escudo'}</div>
      <button type="button" className="btn" onClick={() => void upload()}>
        {crest ? 'Cambiar escudo' : 'Subir escudo'}
      </button>
      {crest && (
        <>
          {crestOrig ? (
            <button type="button" className="btn" onClick={restoreCrestBackground}>
              Recuperar fondo
            </button>
          ) : (
            <button type="button" className="btn" onClick={() => void removeCrestBackground()}>
              Quitar fondo
            </button>
          )}
          <button type="button" className="btn danger" onClick={removeCrest}>
            Quitar
          </button>
        </>
      )}
    </div>
  )
}

function HeaderPreview() {
  const { crest, club, name } = session.profile
  const who = [club, name].filter(text => text.trim()).join(' · ')
  return (
    <div className="header-preview">
      {crest && <img src={crest} alt="" />}
      <p>
        <b>{boardContext.board?.title || 'Nueva pizarra'}</b>
        <small>{who || 'Club · Nombre'}</small>
      </p>
    </div>
  )
}
