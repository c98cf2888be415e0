interface VersionNote {
  v: string
  items: readonly string[]
}

/** What each version brought, the newest first. */
export const versionNotes: readonly VersionNote[] = [
  {
    v: '1.1.11',
    items: [
      'El rol de cada ficha busca solo el hueco donde no tapa nada; si lo prefieres en otro lado, fíjalo con el botón «Aa».',
      'Al mover un grupo, una cruz marca su centro y las guías te avisan también en los cuartos del campo.',
      'En Ajustes › Exportación ves al momento cómo quedará la imagen, con la opción de acercarla a la jugada.',
      '«Borrar todo» quita también el dibujo a mano alzada, y el menú de exportar se ve entero en el móvil.',
    ],
  },
  {
    v: '1.1.10',
    items: [
      'Al exportar puedes acercar la imagen a la jugada: se recorta a la zona donde has dibujado.',
      'La vista «Sin líneas» es un 30 % más grande, con más sitio para ejercicios amplios.',
    ],
  },
  {
    v: '1.1.9',
    items: [
      'Tesel se abre dentro de VELMAR Norba: dibuja la pizarra y vuelve al ejercicio con ella guardada.',
      'Hemos quitado de Exportar un interruptor de prueba que ya no hacía falta.',
    ],
  },
  {
    v: '1.1.8',
    items: [
      'Arrastrar fichas y flechas va más fino, también con muchos elementos en el campo.',
      'El buscador de Mis pizarras espera a que termines de escribir y ya no da tirones.',
    ],
  },
  {
    v: '1.1.7',
    items: [
      'En Mis pizarras pasas de una fase a otra del ejercicio con las flechas de su tarjeta.',
      'Si una pizarra no se puede guardar, ahora te lo decimos claramente.',
      'Las plantillas y las copias ya no se quedan unidas al ejercicio del que salieron.',
      'Las copias de seguridad son más seguras y la app ocupa menos.',
    ],
  },
  { v: '1.1.6', items: ['En el móvil, la fase de cada pizarra cabe junto a la fecha.'] },
  {
    v: '1.1.5',
    items: [
      'Un ejercicio puede tener varias pizarras, la disposición inicial y sus fases, con un panel propio para cambiar de una a otra.',
      'Las fichas agrupadas también llevan su número de paso.',
    ],
  },
  {
    v: '1.1.4',
    items: [
      'Dibuja ejercicios en varios pasos: cada ficha recuerda sus posiciones, numeradas en orden.',
      'Mis pizarras muestra una sola tarjeta por ejercicio.',
      'El desplazamiento del portero puede acabar en una acción: blocaje, caída, despeje, salida o desvío.',
      'Selecciona varios elementos y gíralos todos a la vez.',
    ],
  },
  {
    v: '1.1.2',
    items: [
      'Las flechas son más fáciles: lupa bajo el dedo, dos toques para ponerlas y curva a mano alzada.',
      'La flecha de disparo sale del cono de tiro y las vallas de publicidad visten el fondo.',
      'Nuevo modo de dibujo a mano alzada, para hacer un croquis rápido.',
      'Puedes meter unas carpetas dentro de otras.',
    ],
  },
  {
    v: '1.1',
    items: [
      'Nuevos botones para borrar todo, llevar un elemento al fondo y bloquearlo.',
      'Nueva flecha de pase y devolución, y el alcance del portero en el cono de tiro.',
      'Los materiales se sujetan por la base y quedan justo donde los pones.',
      'Pantallas nuevas para carpetas y plantillas, y varias imágenes compartidas de una vez.',
    ],
  },
  { v: '1.0', items: ['Primera versión de la pizarra del portero.'] },
]
