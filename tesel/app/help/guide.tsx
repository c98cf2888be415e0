import {
  ArrowUpRight,
  CirclePlus,
  type IconNode,
  Monitor,
  SquareDashedMousePointer,
  Triangle,
  Upload,
  UserCheck,
} from 'lucide'
import type { ReactNode } from 'react'
import { type Markup, svg } from '../../../common/markup.ts'
import { iconDrawing, outlineIcon } from '../../../common/outline-icon.ts'
import { UI_ICONS } from '../../editor/controls/icons.ts'
import { session } from '../../model/session.ts'

/** How the board is used, in sections that unfold. */
interface GuideSection {
  title: string
  icon: Markup
  points: readonly ReactNode[]
}

/** Inside the planner the first section differs: boards are opened from an exercise and saved into it. */
export function guideSections(): readonly GuideSection[] {
  if (!session.embed) return quickGuide
  const [start, ...others] = quickGuide
  return [{ ...start!, points: EMBEDDED_GUIDE_START }, ...others]
}

const quickGuide: readonly GuideSection[] = [
  {
    title: 'Empezar',
    icon: UI_ICONS.boards,
    points: [
      <>
        En <b>Mis pizarras</b>, el botón de los cuatro cuadros, están todas: ábrelas, ordénalas en carpetas o
        empieza una nueva.
      </>,
      <>
        Toca el <b>título</b> de arriba para cambiar el nombre de la pizarra.
      </>,
      <>
        <b>Guardar</b> la deja en Mis pizarras. Un <b>punto amarillo</b> avisa de que hay cambios sin guardar.
      </>,
      <>
        Con el móvil <b>en horizontal</b> y a <b>pantalla completa</b> tienes todo el campo para dibujar.
      </>,
    ],
  },
  {
    title: 'Colocar fichas y material',
    icon: icon(UserCheck),
    points: [
      <>
        Toca una herramienta y después el <b>campo</b>, o arrástrala hasta su sitio.
      </>,
      <>
        ¿No la encuentras? Escribe su nombre en <b>Buscar herramienta</b>.
      </>,
      <>
        Los <b>grupos rápidos</b> colocan de una vez una situación entera, como una fila de porteros o un mano
        a mano.
      </>,
      <>
        Puedes poner varias seguidas. Para dejar de colocar, toca <b>Terminar</b> en el aviso o pulsa{' '}
        <b>Enter</b>.
      </>,
    ],
  },
  {
    title: 'Flechas',
    icon: icon(ArrowUpRight),
    points: [
      <>
        Elige un tipo y <b>arrastra</b> de un punto a otro. Cada flecha recibe sola su <b>número</b> de orden.
      </>,
      <>
        Para curvarla, mueve su <b>punto verde</b>. Con un <b>doble toque</b> sobre la flecha añades otro
        giro.
      </>,
      <>
        Si empieza o acaba en una <b>ficha</b>, queda unida a ella y la sigue cuando la mueves.
      </>,
      <>
        Arrastra el <b>número</b> a lo largo de la flecha si tapa algo.
      </>,
    ],
  },
  {
    title: 'Fichas del portero',
    icon: icon(CirclePlus),
    points: [
      <>
        Con <b>Nueva posición</b> la ficha se repite donde va después, unida por su flecha de desplazamiento.
      </>,
      <>
        Añade una <b>acción</b> en el sitio: blocaje, recogida, parada en cruz o primer toque.
      </>,
      <>
        El <b>rol</b>, el <b>balón</b> y las <b>insignias</b> se arrastran alrededor de la ficha.
      </>,
    ],
  },
  {
    title: 'Zonas y medidas',
    icon: outlineIcon(
      svg`<rect x="3" y="3" width="18" height="18" rx="2.4"/><path d="M7 15h10M7 12.500v5M17 12.500v5"/>`,
      1.9,
    ),
    points: [
      <>
        Marca espacios con zonas <b>rectangulares</b>, <b>ovaladas</b> o <b>circulares</b>: arrastra en el
        campo.
      </>,
      <>
        Mide una <b>distancia</b> de punto a punto, o el <b>área</b> y el <b>diámetro</b> de una zona al
        tocarla.
      </>,
      <>
        Al exportar decides si las <b>medidas</b> salen en la imagen.
      </>,
    ],
  },
  {
    title: 'Cono de tiro',
    icon: icon(Triangle),
    points: [
      <>
        Toca el <b>primer palo</b>, el <b>segundo palo</b> y al <b>tirador</b>: aparece el ángulo de disparo.
      </>,
      <>
        En <b>verde</b>, lo que cubre el portero; en <b>rojo</b>, lo que queda libre.
      </>,
      <>
        Acerca el portero a la <b>bisectriz</b> y se coloca justo en medio, como con un imán.
      </>,
    ],
  },
  {
    title: 'Seleccionar y editar',
    icon: icon(SquareDashedMousePointer),
    points: [
      <>
        Toca un elemento para abrir su <b>menú</b>: color, tamaño, giro, duplicar o borrar.
      </>,
      <>
        Arrastra desde un hueco del campo para seleccionar <b>varios</b>; después puedes <b>agruparlos</b> o{' '}
        <b>bloquearlos</b>.
      </>,
      <>
        Al mover, las <b>guías</b> te ayudan a alinear. La <b>cuadrícula de puntos</b> marca los metros.
      </>,
      <>
        <b>Copiar para otra pizarra</b> guarda lo seleccionado: abre la otra y toca <b>Pegar</b>.
      </>,
      <>
        En <b>Mis pizarras</b>, guarda como <b>plantilla</b> lo que repites cada semana y empieza desde ahí.
      </>,
      <>
        En <b>Capas</b> ocultas por un momento porteros, flechas, material o medidas.
      </>,
      <>
        <b>Deshacer</b> y <b>rehacer</b> están arriba. Para acercarte, separa dos dedos sobre el campo.
      </>,
    ],
  },
  {
    title: 'Exportar y compartir',
    icon: icon(Upload),
    points: [
      <>
        <b>Exportar</b> muestra cómo queda la imagen. Pon la leyenda en una esquina o <b>Debajo</b> del campo.
      </>,
      <>
        <b>Descarga</b> la imagen o <b>compártela</b> con tu equipo.
      </>,
      <>
        Las de <b>Mis pizarras</b> solo están en este dispositivo: guarda una <b>copia de seguridad</b> de vez
        en cuando.
      </>,
    ],
  },
  {
    title: 'En el ordenador',
    icon: icon(Monitor),
    points: [
      <>
        <b>Ctrl+Z</b> deshace, <b>Ctrl+Y</b> rehace y <b>Ctrl+S</b> guarda.
      </>,
      <>
        <b>Ctrl+D</b> duplica lo seleccionado, <b>Supr</b> lo borra, <b>Esc</b> lo suelta y <b>Enter</b>{' '}
        termina.
      </>,
      <>
        Con <b>Ctrl</b> o <b>Mayús</b> y clic seleccionas varios; con <b>Espacio</b> y arrastrar mueves el
        campo.
      </>,
    ],
  },
]

const EMBEDDED_GUIDE_START: readonly ReactNode[] = [
  <>
    La <b>flecha</b> de arriba a la izquierda vuelve al ejercicio. Si hay cambios sin guardar, te pregunta
    antes.
  </>,
  <>
    Toca el <b>título</b> para cambiar el nombre de la pizarra.
  </>,
  <>
    El <b>disquete</b> guarda la pizarra en el ejercicio y vuelve a él. Un <b>punto amarillo</b> avisa de
    cambios sin guardar.
  </>,
  <>
    Con el móvil <b>en horizontal</b> y a <b>pantalla completa</b> tienes todo el campo para dibujar.
  </>,
]

function icon(parts: IconNode): Markup {
  return outlineIcon(iconDrawing(parts), 1.9)
}
