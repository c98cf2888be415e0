import { useEffect, useState } from 'react'
import { selectText } from '../../../common/select-text.ts'
import './identity-tab.css'
import { readImageFile, scaleToCanvas } from '../../../common/image.ts'
import { teamColors } from '../../core/teams/team-model.ts'
import { Button } from '../../shell/controls/button.tsx'
import { ErrorLine, TextField } from '../../shell/controls/field.tsx'
import { ConfirmDialog } from '../../shell/dialogs/confirm-dialog.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import { usePicturePicker } from '../../shell/pictures/use-picture-picker.tsx'
import {
  applyCrest,
  crestSource,
  ensureCrestPalette,
  pickCrestBackground,
  setCrestSource,
} from '../base/club-crest.ts'
import { type ClubDraft, updateClubDraft } from '../base/club-draft.ts'
import { takeBrandLogo } from '../base/club-saving.ts'
import { CREST_SIDE } from '../base/crest.ts'
import { CrestBackgroundChooser } from '../base/crest-background-chooser.tsx'
import { IconButton, LinkButton } from '../controls/buttons.tsx'
import { ColourPicker } from '../controls/colour-picker.tsx'
import { clubPalette } from '../controls/colours.ts'
import { FieldRow } from '../controls/form.tsx'
import { Swatches } from '../controls/swatches.tsx'
import { InfoField } from './info-field.tsx'
import { ClubOverrideBadge } from './override-badge.tsx'
import { SocialNetworks } from './social-networks.tsx'

interface IdentityProps {
  draft: Readonly<ClubDraft>
  canEdit: boolean
}

const changeIdentity = (fields: Partial<ClubDraft>) => updateClubDraft(draft => Object.assign(draft, fields))

/** Crest, name and colours of the club, and where to find it on the web. */
export function IdentityTab({ draft, canEdit }: IdentityProps) {
  const { logo, nobg } = draft
  useEffect(() => {
    if (logo) void ensureCrestPalette()
  }, [logo])

  return (
    <div className="club-columns">
      <div className="club-form">
        <CrestAndName draft={draft} canEdit={canEdit} />
        {logo && canEdit && (
          <div className="kcard club-colours">
            <div>
              <CrestBackgroundChooser
                orig={crestSource()}
                logo={logo}
                nobg={nobg}
                onPick={pickCrestBackground}
              />
            </div>
            <ColourRow draft={draft} k="c1" label="Color principal" />
            <ColourRow draft={draft} k="c2" label="Color secundario" />
          </div>
        )}
      </div>
      <div className="club-form">
        <FieldRow>
          <InfoField
            k="sg"
            label="Siglas"
            placeholder="ATH"
            maxLength={6}
            autoCapitalize="characters"
            onFocus={selectText}
            format={typed => typed.toUpperCase()}
          />
          <InfoField
            k="yr"
            label="Año de fundación"
            placeholder="1898"
            inputMode="numeric"
            autoComplete="off"
            onFocus={selectText}
            format={typed => typed.replace(/\D/g, '').slice(0, 4)}
          />
        </FieldRow>
        <InfoField
          k="web"
          label="Web"
          placeholder="miclub.com"
          maxLength={80}
          inputMode="url"
          autoCapitalize="none"
          spellCheck={false}
        />
        <SocialNetworks />
      </div>
    </div>
  )
}

function CrestAndName({ draft: { logo, name }, canEdit }: IdentityProps) {
  const [error, setError] = useState('')
  const [asking, setAsking] = useState(false)
  const picker = usePicturePicker(async file => {
    setCrestSource(scaleToCanvas(await readImageFile(file), CREST_SIDE))
    applyCrest(true)
  }, setError)

  return (
    <>
      <div className="club-crest-row">
        {logo ? (
          <img className="club-crest" src={logo} alt="Escudo" />
        ) : canEdit ? (
          <button type="button" className="club-crest" title="Subir escudo" onClick={picker.open}>
            <Icon k="pl" z={36} />
            Subir escudo
          </button>
        ) : (
          <b className="club-crest">{[...(name.trim() || 'VELMAR')][0]!.toUpperCase()}</b>
        )}
        <TextField
          label="Nombre del club"
          placeholder="Mi club"
          maxLength={40}
          value={name}
          onChange={event => changeIdentity({ name: event.target.value })}
        />
        <ClubOverrideBadge sections={['esc', 'dat', 'red']} />
      </div>
      {picker.field}
      {logo && canEdit && (
        <div className="club-crest-links">
          <LinkButton onClick={picker.open}>Cambiar escudo</LinkButton>
          <LinkButton onClick={() => setAsking(true)}>Usar el logo de VELMAR</LinkButton>
        </div>
      )}
      <ErrorLine>{error}</ErrorLine>
      {asking && <BrandLogoDialog onClose={() => setAsking(false)} />}
    </>
  )
}

function BrandLogoDialog({ onClose }: { onClose: () => void }) {
  function accept() {
    onClose()
    takeBrandLogo()
  }
  return (
    <ConfirmDialog
      titulo="¿Usar el logo de VELMAR?"
      texto="Se quitará el escudo y los colores del club, y la app volverá al aspecto de VELMAR. Se guarda al momento y podrás deshacerlo."
      onClose={onClose}
      botones={
        <>
          <Button tipo="acento" onClick={accept}>
            Aceptar
          </Button>
          <Button onClick={onClose}>Cancelar</Button>
        </>
      }
    />
  )
}

function ColourRow({ draft, k, label }: { draft: Readonly<ClubDraft>; k: 'c1' | 'c2'; label: string }) {
  const [picking, setPicking] = useState(false)
  const colour = draft[k] || teamColors[0]
  return (
    <fieldset className="club-colour" aria-label={label}>
      <b>{label}</b>
      {k === 'c2' && (
        <IconButton
          k="sw"
          label="Intercambiar principal y secundario"
          onClick={() => changeIdentity({ c1: colour, c2: draft.c1 })}
        />
      )}
      <div>
        <Swatches colours={draft.pal} current={colour} onPick={picked => changeIdentity({ [k]: picked })} />
        <button
          type="button"
          className="club-colour-other"
          title="Elegir otro color"
          aria-label={`Elegir otro color: ${label}`}
          onClick={() => setPicking(true)}
        >
          <span className="swatch" style={{ background: colour }} />
          <span className="colour-code">{colour}</span>
        </button>
      </div>
      {picking && (
        <ColourPicker
          title={label}
          orig={colour}
          pal={clubPalette(draft)}
          onClose={picked => {
            setPicking(false)
            if (picked) changeIdentity({ [k]: picked.toLowerCase() })
          }}
        />
      )}
    </fieldset>
  )
}
