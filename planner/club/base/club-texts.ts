/** What each tab of the club's settings is for. */
export const CLUB_HELP_TEXTS = {
  ident:
    'Sube el escudo y pon el nombre, los colores, las siglas, el año, la web y las redes del club. Tu escudo y tu nombre sustituyen al logo de VELMAR, y los colores del escudo pasan a ser el tema de la app.',
  inst: 'Dónde juega el club. Pulsa el nombre del estadio para rellenar dirección, superficie y medidas; al escribir la dirección, elige una sugerencia y se rellenan ciudad, código postal y mapa. Puedes añadir otra sede y hasta 6 campos de entrenamiento.',
  kits: 'Elige un equipo y prepara sus equipaciones de portero (camiseta, pantalón y medias): modelo y colores. La primera es la principal y puedes añadir hasta 3. Puedes copiarlas a otros equipos.',
  ct: 'Apunta el cuerpo técnico de cada equipo y el cargo de cada persona, hasta 10. El entrenador de porteros sale arriba; los demás, debajo. No tienen que coincidir con los perfiles de la app.',
  org: 'Crea los equipos y grupos, con su temporada, horarios y mesociclos. Toca un equipo para editarlo. Los equipos del club los pueden llevar los entrenadores; con «Lo llevo» pones o quitas cada uno del horario y del calendario. El horario de la semana los junta todos y es solo una vista. No tienen que coincidir con las categorías de los perfiles.',
} as const

export type ClubTab = keyof typeof CLUB_HELP_TEXTS
