import './social-networks.css'
import { SectionCard } from '../../shell/controls/section.tsx'
import { updateDraftInfo, useDraftInfo } from '../base/club-draft.ts'
import { shownNetworks, socialNetworks } from '../base/documents.ts'
import { focusLast } from '../base/focus-last.ts'
import { IconButton } from '../controls/buttons.tsx'
import { InfoField } from './info-field.tsx'

type NetworkKey = (typeof socialNetworks)[number]['key']

export function SocialNetworks() {
  const shown = shownNetworks(useDraftInfo())
  const others = socialNetworks.filter(network => !shown.includes(network))
  return (
    <SectionCard t="Redes sociales" cls="social-networks">
      <div className="club-form">
        {shown.map(({ key, label, placeholder }) => (
          <div key={key} className="social-network">
            <InfoField
              k={key}
              label={label}
              placeholder={placeholder}
              maxLength={60}
              autoCapitalize="none"
              spellCheck={false}
              onTyped={() => keepShown(key)}
            />
            <IconButton k="x" label={`Quitar ${label}`} onClick={() => remove(key)} />
          </div>
        ))}
        {others.length > 0 && (
          <div className="social-others">
            <p className="club-hint">{shown.length ? 'Añadir otra:' : 'Pulsa una red para añadirla.'}</p>
            {others.map(({ key, label }) => (
              <button
                key={key}
                type="button"
                className="chip"
                title={`Añadir ${label}`}
                aria-label={`Añadir ${label}`}
                onClick={() => add(key)}
              >
                {key.toUpperCase()}
              </button>
            ))}
          </div>
        )}
      </div>
    </SectionCard>
  )
}

function add(key: NetworkKey): void {
  keepShown(key)
  focusLast(`.social-network [name=${key}]`)
}

/** Marks a network as chosen. Otherwise its field would vanish when its last letter is deleted. */
function keepShown(key: NetworkKey): void {
  updateDraftInfo(info => {
    info.sc = [...new Set(info.sc).add(key)]
  })
}

function remove(key: NetworkKey): void {
  updateDraftInfo(info => {
    info.sc = info.sc?.filter(other => other !== key)
    info[key] = ''
  })
}
