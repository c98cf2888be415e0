/** A numbered heading and its paragraphs. */
type LegalSection = readonly [title: string, paragraphs: readonly string[]]

/** The terms of use (`t`) and the privacy policy (`p`). Whoever runs the app has to fill in what is in square brackets. */
export type LegalText = 't' | 'p'

export const LEGAL_TEXTS: Readonly<Record<LegalText, readonly LegalSection[]>> = {
  t: [
    [
      '1. Objeto y aceptación',
      [
        'Estas condiciones regulan el uso de VELMAR Norba (la «app»), una herramienta para planificar entrenamientos de porteros de fútbol, que ofrece [nombre del titular].',
        'Al marcar la casilla de aceptación cuando creas tu cuenta, aceptas estas condiciones y declaras que tienes al menos 14 años. Si no estás de acuerdo con ellas, no crees la cuenta.',
      ],
    ],
    [
      '2. Cuenta, perfiles y administrador',
      [
        'Cada cuenta se identifica con un correo electrónico y puede reunir varios perfiles, cada uno protegido por un PIN de 4 dígitos. El PIN separa los perfiles de quienes comparten la cuenta; no sustituye a la contraseña.',
        'Quien crea la cuenta es su titular y su administrador: decide qué perfiles existen y qué puede hacer cada uno, custodia la contraseña y responde del uso que se haga de la cuenta. Si crees que alguien la usa sin permiso, cambia la contraseña cuanto antes.',
      ],
    ],
    [
      '3. Uso permitido',
      [
        'Puedes usar la app para preparar, guardar y compartir tus entrenamientos, ejercicios, equipos y calendarios, a título personal o para tu club.',
        'No está permitido usarla para fines ilícitos, guardar contenidos que vulneren derechos de otras personas, intentar acceder a cuentas ajenas ni interferir en el funcionamiento del servicio.',
      ],
    ],
    [
      '4. Tus contenidos',
      [
        'Los entrenamientos, ejercicios, imágenes y datos que guardas son tuyos o de tu club. Solo nos autorizas a almacenarlos y a mostrarlos a los perfiles de tu cuenta, en la medida necesaria para prestarte el servicio. Debes tener derecho a usar lo que subes, como escudos o fotografías.',
      ],
    ],
    [
      '5. Disponibilidad y cambios del servicio',
      [
        'Procuramos que la app funcione de forma continua, pero puede haber interrupciones por mantenimiento, averías o causas ajenas a nosotros. También podemos mejorar, cambiar o retirar funciones; si un cambio te afecta de forma importante, te avisaremos con antelación razonable.',
      ],
    ],
    [
      '6. Copias de seguridad',
      [
        'La app incluye una herramienta para exportar e importar tus entrenamientos y ejercicios, en Configuración → Copia de seguridad. Te recomendamos usarla con regularidad y guardar las copias en un lugar seguro.',
      ],
    ],
    [
      '7. Propiedad intelectual',
      [
        'La app, su diseño, sus textos, sus dibujos y su código pertenecen a [nombre del titular] o a quienes le han cedido su uso. Usarla no te da derecho a copiarla, modificarla ni distribuirla. Los informes y las imágenes que generas con tus contenidos sí puedes usarlos y compartirlos libremente.',
      ],
    ],
    [
      '8. Responsabilidad',
      [
        'La app es una herramienta de apoyo. Corresponde al entrenador valorar si un ejercicio es adecuado para la edad, la condición física y el estado de salud de cada portero, y dirigirlo con las medidas de seguridad necesarias.',
        'En la medida en que la ley lo permite, no respondemos de los daños que se deriven de un uso indebido de la app, de interrupciones del servicio o de la pérdida de datos que una copia de seguridad habría evitado. Nada de lo anterior limita los derechos que la ley reconoce a los consumidores.',
      ],
    ],
    [
      '9. Suspensión y cierre de la cuenta',
      [
        'Puedes eliminar tu cuenta cuando quieras desde la app, en Configuración → Gestión de Usuarios y Permisos. La eliminación borra los datos de todos los perfiles y no se puede deshacer.',
        'Podemos suspender o cerrar una cuenta que incumpla gravemente estas condiciones. Salvo que la urgencia o la ley lo impidan, te avisaremos antes y podrás exportar tus contenidos.',
      ],
    ],
    [
      '10. Cambios de estas condiciones',
      [
        'Podemos actualizar estas condiciones para adaptarlas a la ley o a cambios de la app. Te avisaremos en la app o por correo electrónico antes de que entren en vigor los cambios importantes; si no los aceptas, puedes eliminar tu cuenta.',
      ],
    ],
    [
      '11. Ley aplicable y tribunales',
      [
        'Estas condiciones se rigen por la ley española. Si eres consumidor, cualquier conflicto se resolverá ante los tribunales de tu domicilio; en los demás casos, ante los de [ciudad del titular].',
      ],
    ],
  ],
  p: [
    [
      '1. Responsable del tratamiento',
      [
        'El responsable de tus datos es [nombre del titular], con NIF [número] y domicilio en [dirección postal].',
        'VELMAR Norba está pensada para usarse en España, y esta política sigue el Reglamento General de Protección de Datos y la Ley Orgánica 3/2018.',
      ],
    ],
    [
      '2. Qué datos tratamos',
      [
        'Datos de la cuenta: tu correo electrónico, si está verificado, la forma en que inicias sesión y las fechas de alta y de último acceso.',
        'La contraseña la guarda cifrada el proveedor de inicio de sesión; nosotros no podemos verla. Los PIN de los perfiles también se guardan cifrados.',
        'Datos técnicos de acceso, como la dirección IP y el tipo de dispositivo, que los servidores registran para funcionar y protegerse de abusos.',
        'El contenido que creas: nombres, fotos y colores de los perfiles, entrenamientos, ejercicios, equipos, calendario y los datos del club que decidas añadir.',
      ],
    ],
    [
      '3. Para qué los usamos y con qué base legal',
      [
        'Para darte el servicio: crear tu cuenta, guardar tus contenidos y tenerlos al día en tus dispositivos. La base legal es el contrato que aceptas al registrarte.',
        'Para proteger las cuentas y evitar abusos, por ejemplo limitando los intentos de acceso. La base legal es nuestro interés legítimo en mantener el servicio seguro.',
        'Para cumplir las obligaciones que nos impone la ley. No usamos tus datos para publicidad, no los vendemos y no tomamos con ellos decisiones automatizadas sobre ti.',
      ],
    ],
    [
      '4. Cuánto tiempo los conservamos',
      [
        'Tus datos se conservan mientras uses la cuenta.',
        'Al eliminar la cuenta se borran sus datos de la nube, salvo los que la ley obligue a conservar bloqueados durante un plazo.',
        'La copia que queda en el dispositivo para trabajar sin conexión se borra al cerrar sesión. Lo que tengas sin guardar se queda en él para ofrecértelo cuando vuelvas.',
      ],
    ],
    [
      '5. Quién recibe los datos',
      [
        'Los datos se alojan con [proveedor de alojamiento e inicio de sesión], que los trata por encargo nuestro y siguiendo nuestras instrucciones.',
        'Ese proveedor puede tratar los datos de inicio de sesión fuera del Espacio Económico Europeo, con las garantías que exige la normativa, como las cláusulas contractuales tipo.',
        'Si escribes una dirección en los datos del club para situarla en el mapa, el texto de esa dirección se envía a [servicios de búsqueda de direcciones]. No se les envía ningún otro dato tuyo.',
      ],
    ],
    [
      '6. Edad mínima',
      [
        'Para crear una cuenta hay que tener al menos 14 años. Si sabemos que una cuenta es de alguien más joven, la eliminaremos.',
        'Si tienes entre 14 y 17 años, te recomendamos leer esta política con tu madre, tu padre o quien ejerza tu tutela.',
      ],
    ],
    [
      '7. Datos de otras personas',
      [
        'Si añades datos de otras personas, como porteros o miembros del cuerpo técnico, asegúrate de tener derecho a hacerlo y de que lo sepan. Escribe solo lo necesario para entrenar y no guardes datos de salud. Si son menores de 14 años, necesitas el permiso de su familia o de quien ejerza su tutela.',
      ],
    ],
    [
      '8. Tus derechos',
      [
        'Puedes pedir el acceso a tus datos, su rectificación, su supresión, la limitación de su tratamiento y su portabilidad, y oponerte a que los tratemos, escribiendo a [correo de contacto].',
        'Puedes eliminar tu cuenta y todos sus datos tú mismo en la app, en Configuración → Gestión de Usuarios y Permisos → Eliminar mi cuenta, o pedirlo en [dirección de la página de eliminación de cuentas].',
        'Si crees que no hemos atendido bien tu petición, puedes reclamar ante la Agencia Española de Protección de Datos (www.aepd.es).',
      ],
    ],
    [
      '9. Seguridad',
      [
        'Los datos viajan cifrados, cada cuenta solo puede leer y escribir los suyos y cada perfil se abre con su PIN. Ningún sistema es infalible: usa una contraseña que no utilices en otros sitios y cierra la sesión en los dispositivos que compartas.',
      ],
    ],
    [
      '10. Qué guarda la app en tu dispositivo',
      [
        'La app guarda en el dispositivo la sesión iniciada, una copia de tus datos para trabajar sin conexión, lo que tienes sin guardar, tus láminas, tus ajustes y, para la pantalla de inicio, las últimas cuentas usadas con el nombre de su administrador y el nombre, el escudo y el color de su club.',
        'Todo ello es necesario para que funcione. No usamos cookies de publicidad ni de seguimiento.',
      ],
    ],
    [
      '11. Cambios de esta política',
      [
        'Si cambiamos esta política, publicaremos la nueva versión en la app y en [dirección de la política completa], y te avisaremos antes cuando el cambio sea importante.',
      ],
    ],
    ['12. Contacto', ['Para cualquier duda sobre tus datos, escribe a [correo de contacto].']],
  ],
}
