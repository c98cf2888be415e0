import type { Block } from '../../core/blocks/block.ts'
import { drawnBoard } from './drawn-boards.ts'
import { proposeFromBoards } from './proposal.ts'
import { exercise, phase } from './test-boards.ts'

/** An exercise as goalkeeper coaches draw it. `drills.txt` holds the texts that "Auto" writes for each. */
interface Drill {
  readonly name: string
  readonly block: Block
}

/** All that "Auto" writes of an exercise, as a coach would read it out. */
export function autoTextsOf(block: Block): string[] {
  const { nombre, cats, setup, desc, reps } = proposeFromBoards(block)
  return [
    `Nombre: ${nombre || '–'}`,
    `Categorías: ${cats.join(', ') || '–'}`,
    `Disposición inicial: ${setup}`,
    ...desc.map(({ titulo, seg }) => `${titulo}: ${seg}`),
    ...(reps ? [`Repeticiones y variantes: ${reps}`] : []),
  ]
}

/**
 * Each drill begins with its name. Each of its boards has a line with the view and all that stands on it, and a line with
 * the arrows; `drawnBoard` reads both. A further board begins with "sigue" (a continuation: its arrows are numbered from 2
 * on), "variante" or "fase".
 */
const written = `
Disparo frontal
area: P1 0,1; L1 0,13; ball 0.8,13
L1 shot 2.6,0.2; P1 dive 2.2,0.8

Disparo al cuerpo
area: P1 0,1.5 catch; L1 0,13
L1 shot P1

Pared con el lanzador y disparo
area: P1 0,3; L1 0,13
L1 pass P1; P1 pass L1; L1 shot -2.8,0; P1 dive -2.5,1.5

Centro lateral
area: P1 0.5,1.2; c7 21,8
c7 lob 2,5.2; P1 exit 2,5; 2,5 catch 2,5.6

Centro con rivales
area: P1 0.5,1.2; c11 -21,8; r9 -3,8; r10 3,9; c4 0,6
c11 lob 0,5; r9 run -1,5; r10 run 2,5.5; P1 exit 0,4.5; 0,4.5 punch 8,14

Rechace
area: P1 0,1; L1 0,13; r9 6,10
L1 shot P1; P1 deflect 5,5; r9 run 5,5.5; 5,5.5 shot -2,0.1; P1 dive -2,1

Uno contra uno
area: P1 0,1; r9 4,18 ball
r9 dribble 2,8; P1 exit 1.6,6; 1.6,6 catch 2,7

Escalera y disparo
area: P1 -6,4 0,2; L1 0,12; ladder -3.5,4
P1 gk P1.2; L1 shot 2,0.2; P1.2 dive 2,1

Conos en zigzag
area: P1 -4,3 0,4 4,3 catch; L1 4,12; cone -4,5 -2,5 0,5 2,5 4,5
P1 gk P1.2; P1.2 gk P1.3; L1 mid P1.3

Cesión y pase
medio: P1 0,3; c3 -10,12; c2 10,12
c3 pass P1; P1 pass c2

Saque de puerta a mini porterías
medio: P1 0,5; balls 1,5.5; minigoal -20,35 20,35
P1 gkick minigoal; P1 gkick minigoal.2

Falta con barrera
area: P1 1,1; r10 -5,20 ball; wall -3,11
r10 strike 2.5,0.5; P1 dive 2.8,1

Córner y saque rápido
medio: P1 0,1; c7 33,0.5; r4 -4,8; r5 0,8; r6 4,8
c7 lob 1,4; P1 exit 1,3.6; P1 hthrow -15,30

Porteros frente a frente
libre: P1 -4,11; P2 4,11
P1 hroll P2; P2 hroll P1

Un portero espera
area: P1 0,1; PE1 -6,-2; L1 0,13
L1 htense P1; P1 hroll L1

De palo a palo
area: P1 -3,1 3,1; L1 8,9
P1 gk P1.2 dive; L1 shot P1.2

Red de rebote
area: P1 0,1; L1 3,10; rebounder -3,8
L1 pass rebounder; rebounder bounce P1

Lanzador de balones
area: P1 0,1; cannon 12,15
cannon lob 1,4; P1 exit 1,3.5

Dos lanzadores por turnos, y otro portero espera
area: P1 -1.4,1; PE1 -5.4,1; L1 -7,11; L2 7,11
L1 shot P1; L2 shot P1

Tiradores en arco
area: P1 0,1; c7 -9,12 ball; c8 0,15 ball; c9 9,12 ball
c7 shot 0,0.4; c8 shot 0,0.4; c9 shot 0,0.4

El entrenador sirve
area: P1 0,1; EP 0,10 ball
EP htense P1; P1 hroll EP; EP shot 3,0.2; P1 dive 2.7,1

Penalti
area: P1 0,0.2; r9 0,12; ball 0,11
r9 shot -3,0; P1 dive -2.8,0.6

Vallas y recogida
area: P1 -6,4 3,4 mid; L1 3,11; hurdle -4,4 -2,4 0,4
P1 gk P1.2; L1 mid P1.2

Picas y luces
area: P1 0,2; L1 0,10; pole -2,2 2,2; luces -3,5 3,5
P1 gk -2,2.5; -2,2.5 gk 2,2.5; L1 shot 3,0

El portero auxiliar lanza
area: P1 0,1; AUX1 0,9
AUX1 hthrow P1; P1 hroll AUX1

Salida de balón con presión
tres: P1 0,4; c4 -8,10; c7 25,40; r9 0,18
c4 pass P1; r9 run 0,8; P1 lob c7

Dos contra uno
area: P1 0,1; r9 -5,18 ball; r10 6,17; c4 0,12
r9 dribble -3,11; -3,11 pass r10; r10 shot -2,0; P1 dive -2,1

Un disparo a cada palo
area: P1 0,1; L1 0,11; balls 1.5,11; cone -3.66,0 3.66,0
L1 shot -2,0.2; P1 dive -2,1; L1 shot 2,0.2; P1 dive 2,1

Pase atrás y volea
area: P1 0,1; L1 -8,5; c9 0,14
L1 pass c9; c9 volley 2,0.4; P1 deflect 7,2

Balón a la espalda
tres: P1 0,10; r9 5,38; r8 -8,45 ball
r8 pass 2,24; r9 run 2,27; P1 exit 2,22; 2,22 strike 20,40

Porteros en fila
area: P1 0,1; P2 6,-2; P3 8,-2; L1 0,13
L1 shot 2,0.2; P1 dive 2,1

Saque con la mano
medio: P1 0,6; c3 -18,20; c2 18,20
P1 hthrow c3; P1 hthrow c2

Cuadrado de conos
libre: P1 0,8 4,8 4,12 0,12; cone 0,7 4,7 4,13 0,13
P1 gk P1.2; P1.2 gk P1.3; P1.3 gk P1.4

Una caída a cada lado, hasta un cono, y otro portero espera junto al segundo
area: P1 0,2; P2 6,1.8; L1 0,8; cone -3.1,2 3.1,2
L1 hroll -2.5,2; P1 dive -2.5,2; L1 hroll 2.5,2; P1 dive 2.5,2

Flechas sueltas
area: P1 0,1; ball 0,11
0,10.8 shot 0.3,1.9; 0,1.5 gk -2,2

Mini porterías con la mano
area: P1 0,3; L1 0,12; minigoal -12,14 12,14
L1 shot P1; P1 hroll minigoal; L1 shot P1; P1 hroll 10.8,13.9

Zonas y medidas
area: P1 0,1; L1 0,11; cone -3,5 3,5; zone A -5,3; zone B 5,3
L1 pass -5,3; P1 gk -4,2.5 catch; cone dim cone.2

Primer toque
area: P1 0,5 first; c4 -9,14; c5 9,14
c4 pass P1; P1 pass c5; c5 pass P1; P1 pass c4

Balón raso y balón alto
area: P1 0,1; L1 -5,10; L2 5,10
L1 hroll -2,1; P1 dive -2,1; L2 hthrow 2,2; P1 gk 2,2 catch

Centro sobre maniquíes
area: P1 0,1; c7 20,14; dummy -3,7 0,7 3,7
c7 lob P1; P1 hthrow -20,25

Dos pizarras seguidas
area: P1 0,1; L1 0,13; c9 -8,12
L1 pass c9
sigue area: P1 -2,1; L1 0,13; c9 -6,9
c9 shot 2,0.1; P1 dive 1,1

Variante con valla
area: P1 0,1; L1 0,13
L1 shot 2,0.2; P1 dive 2,1
variante area: P1 0,1; L1 0,13; hurdle 1,2
P1 gk 1.5,3; L1 shot 2,0.2; P1 dive 2,1

Ejercicio de tres fases
area: P1 0,1; L1 0,13; r9 6,12; cone 6,13
fase area: P1 0,1; L1 0,13; r9 6,12
L1 shot P1
fase area: P1 0,1; L1 0,13; r9 6,12
P1 hroll L1; L1 pass r9
fase area: P1 0,1; L1 0,13; r9 6,12
r9 dribble 3,6; P1 exit 2.5,4

Centro lateral de la paleta
area: P1 0,1.3; r7 23,10 ball; r9 -3,9; r10 3,11
r7 lob 1,6; r9 run -1,6; P1 exit 1,5; 1,5 catch 1,5.5

Barrera de cuatro y falta
area: P1 -0.8,1.3; c4 -1.9,11; c5 -0.1,11; c6 1.7,11; c8 3.5,11; ball 3.5,20; r10 5.2,22
r10 shot -3,0.3; P1 dive -2.6,1; P1 deflect -8,3

Salida de balón con laterales
medio: P1 0,3 ball; c4 -10,9; c5 10,9; c3 -22,16; c2 22,16; r9 0,16
P1 pass c4; r9 run -7,10; c4 pass P1; P1 mid c2

Rondo con el portero en el centro
libre: P1 0,11; r7 -5,6 ball; r8 5,6; r10 -5,16; r11 5,16
r7 pass r8; r8 pass r11; r11 pass r10

Duelo de porteros
area: P1 0,1.3; goal 0,22; RIV1 0,20.7; ball 3,11
P1 hthrow 2,21.8; RIV1 dive 2,20.7; RIV1 strike -2,0.2; P1 dive -2,1

Córner desde la izquierda, al segundo palo
medio: P1 1,1; r11 -33.5,0.5 ball; r4 -2,7; r9 5,8; c4 0,6; c5 4,6
r11 lob 5,4; r9 run 5,4.5; P1 exit 4.5,3.8; 4.5,3.8 punch 16,14

Córner desde la derecha, al primer palo
medio: P1 0,1; r7 33.5,0.5; r9 4,8
r7 lob 5,3; r9 volley -2,0.1; P1 deflect -9,2

Rivales sin número
area: P1 0,1; ra -7,14 ball; rb 7,14
ra pass rb; rb shot 2,0.2; P1 dive 2,1

Cuatro jugadores con el mismo número
area: P1 0,1; c9a -12,13; c9b -4,13; c9c 4,13; c9d 12,13
c9a pass c9b; c9b pass c9c; c9c shot -2,0.1; P1 dive -2,1

Cesión del defensa y despeje
area: P1 0,4; c4 6,14; r9 2,20
c4 pass P1; r9 run 1,8; P1 strike 20,26

Vallas, aros y parada
area: P1 -9,3; L1 3,12; hurdle -7,3 -5,3 -3,3 -1,3 1,3
P1 gk 3,3 catch; L1 shot 3.2,2.5

Desplazamiento y vuelta
area: P1 0,1; cone 4,3; L1 0,12
P1 gk cone; cone gk P1; L1 shot -2,0.2; P1 dive -2,1

Tres porteros por turnos
area: P1 -6,3; P2 0,3; P3 6,3; L1 -6,11; L2 0,11; L3 6,11
L1 htense P1; P1 hroll L1; L2 htense P2; P2 hroll L2; L3 htense P3; P3 hroll L3

Centros de los dos lados
area: P1 0,1.5; c7 22,9 ball; c11 -22,9 ball; r9 0,9
c7 lob 0,5; P1 exit 0,4.5; 0,4.5 catch 0,5; c11 lob 0,5; P1 exit 0,4.5; 0,4.5 catch 0,5

Pase filtrado y salida a los pies
area: P1 0,2; r10 -4,22 ball; r9 4,17
r10 pass 3,9; r9 run 3,9.5; P1 exit 2.6,7.5; 2.6,7.5 deflect 12,7

Pared entre rivales y disparo
area: P1 0,1; r8 0,24 ball; r9 5,15
r8 pass r9; r8 run -2,16; r9 pass -2,15; -2,15.5 shot 3,0.2; P1 dive 2.6,0.8

Saque de volea a la contra
tres: P1 0,8 ball; c7 24,45; c11 -24,45
P1 volley c7; c7 dribble 18,60

Colchoneta y balón medicinal
area: P1 0,2; EP 0,6; mat -2.5,2 2.5,2; medball 1,6
EP hthrow P1; P1 hthrow EP; EP hroll -2.5,2; P1 dive -2.5,2

Cono de entrada y conducción
area: P1 0,1; r9 -12,24 ball; cone -10,20 -8,17 -6,14
r9 dribble -4,10; -4,10 shot 2,0.2; P1 dive 2,0.8

El portero espera en el palo
area: P1 -3.4,0.5; L1 -10,6; c9 3,8
L1 pass c9; P1 gk 1,1.5; c9 shot P1; P1 catch 1,2

Dos balones seguidos
area: P1 0,1.5 low; L1 -5,11; L2 5,11
L1 hroll P1; P1 hroll L1; L2 pass P1; P1 pass L2

Sin flechas
area: P1 0,1; PE1 -6,-2; PE2 -8,-2; L1 0,13; E 4,18; cone -5,5 5,5

El balón cambia de dueño entre pizarras
area: P1 0,1; c8 -10,16 ball; c9 6,14
c8 pass c9
sigue area: P1 0,1; c8 -10,16; c9 6,14 ball
c9 dribble 4,8; P1 exit 3.5,6

Variante con un rival más
area: P1 0,1.3; r7 23,10 ball; r9 -3,9
r7 lob 1,6; P1 exit 1,5
variante area: P1 0,1.3; r7 -23,10 ball; r9 -3,9; r10 3,9
r7 lob -1,6; P1 exit -1,5; -1,5 punch -8,14

Pase atrás desde la línea de fondo
area: P1 0,1; c7 18,16; c9 0,12; r4 1,9
c7 dribble 19,4; c7 pass 1,8; c9 run 1,8.5; c9 shot -2,0; P1 dive -2,1

Aros a los dos lados
area: P1 0,1; ring -3,3 3,3; L1 0,11
P1 gk ring; ring gk ring.2; ring.2 gk P1; L1 shot 0.4,1.2

Centro, blocaje y contra
medio: P1 0,1; c11 -25,12; c7 24,30
c11 lob 1,4; P1 exit 1,4; P1 catch 1,4.5; P1 hthrow c7; c7 dribble 20,45

Tres lanzadores y devolución
area: P1 0,1; L1 0,11; L2 -10,5; L3 10,5
L1 shot P1; P1 hroll L1; L2 shot P1; P1 hroll L2; L3 shot P1; P1 hroll L3

Pared de rebote
area: P1 0,2; pared -6,8; L1 4,9
L1 shot pared; pared bounce -1,1; P1 deflect -6,2

Relevo en la portería
area: P1 0,1; P2 6,-2; L1 0,13
L1 shot 2,0.2; P1 dive 2,1; 2,1 gk 6,-2; P2 gk 0,1; L1 shot -2,0.2; 0,1 dive -2,1

Caída, vuelta y segundo disparo
area: P1 0,1; L1 -6,12; L2 6,12; dummy 0,7
L1 shot -2.5,0.2; P1 dive -2.4,0.8; -2.4,0.8 gk 0,1; L2 shot 3.5,5; P1 gk 1.2,1.2 dive

Penalti de la paleta y rechace
area: P1 0,0.7; ball 0,11; r9 0,13.5; r10 6,17
ball shot 2.8,0.2; P1 dive 2.6,0.9; P1 deflect 6,5; r10 run 6,5.6; 6,5.6 shot -2,0

Cesión y cambio de orientación
medio: P1 0,3; c5 10,14 ball; c3 -24,18; r9 5,18
c5 pass P1; r9 run 2,6.5; P1 mid c3; c3 dribble -24,32

Distribución corta y larga
tres: P1 0,6; balls 1,6; c4 -12,12; c5 12,12; c9 5,50; c11 -25,42
P1 pass c4; P1 pass c5; P1 lob c9; P1 hthrow c11

Centro de un extremo sin número
area: P1 0,1.3; ra -23,10 ball; rb -3,11; rc 3,9
ra lob -1,6; rc run -0.5,6; P1 exit -1,5; -1,5 punch -10,14

Fila de porteros que lanzan
area: P1 0,1.3; PE1 -3,19; PE2 0,19; PE3 3,19
PE1 shot P1; PE2 shot P1; PE3 shot P1

Reacción con pelotas de tenis
area: P1 0,1; EP 0,5; tenis 0.7,5; cone -3,1 3,1
EP hthrow -1.5,1; P1 catch -1.5,1.3; EP bounce 1.5,1; P1 catch 1.5,1.3

Equilibrio sobre el bosu
area: P1 0,2; bosu 0,2; banda 0,1.5; EP 0,6 ball
EP htense P1; P1 hroll EP

Triángulo y disparo
area: P1 0,3; L1 -7,12; L2 7,12
L1 pass P1; P1 pass L2; L2 shot -2.5,0.3; P1 gk -1.5,2 dive

Balón colgado desde la frontal
area: P1 0,1; L1 0,18; c4 -2,6; r9 2,6
L1 lob 0,5; P1 exit 0,4.5; P1 catch 0,5

Cuatro porteros en corro
libre: P1 -5,6; P2 5,6; P3 5,16; P4 -5,16
P1 htense P2; P2 htense P3; P3 htense P4; P4 htense P1

Saque de banda largo
medio: P1 0,1; r2 34,12 ball; r9 4,6; c4 2,7
r2 hthrow r9; P1 exit 2.5,4.5; 2.5,4.5 punch 12,13

Variante desde más lejos y junto al otro palo
area: P1 -3,1 catch; L1 0,9
L1 shot P1
variante area: P1 3,1 catch; L1 0,15
L1 shot P1

Relevo sin salida dibujada, con un portero en espera
area: P1 0,1; PE1 6,0.5; L1 0,13
L1 shot 2.6,0.2; P1 dive 2.2,0.8; PE1 gk P1; L1 shot P1; P1 dive -2,1

Tres porteros que rotan: para, espera y sirve
area: P1 0,1; P2 0,-3; P3 0,12; balls 1,12
P3 shot P1; P1 gk P3; P2 gk P1; P3 gk P2; P3 shot P1

Lanzadores que rotan
area: P1 0,1; L1 0,13; L2 2,17
L1 shot P1; L1 run -4,17; L2 run L1; L1 shot 2,0.2

Dos porterías, y en cada una espera un portero
libre: P1 0,-6; P2 0,28; P3 5,-6; P4 5,28; goal 0,-7 0,29
P1 hthrow 2,28.5; P2 dive 2,28; P3 gk P1; P2 hthrow 2,-6.5; P1 dive 2,-6

Tres parejas por todo el campo
libre: P1 -18,8; P2 -18,14; P3 0,8; P4 0,14; P5 18,8; P6 18,14
P1 htense P2; P3 htense P4; P5 htense P6

Un cono a un lado y una pica al otro
area: P1 0,2; P2 6,2; cone 2.5,2; pole -2.5,2; L1 0,12
P1 gk pole; pole gk cone; L1 shot -2.6,0.2; cone dive -1,1

Conos delante del portero y cola de compañeros
area: P1 0,1; cone -2,3 0,3 2,3; c7 -2,14; c8 0,14; c9 2,14
c7 shot P1

Dos balones en el suelo
area: P1 0,2; ball -2,2.5 2,2.5; EP 0,6
P1 dive ball; P1 dive ball.2

Córner que acaba junto al defensa
medio: P1 0,1; r11 33.5,0.5 ball; c4 2,5; r9 4,9
r11 lob c4; P1 exit c4; c4 punch 8,14

Salida antes del disparo
area: P1 0,1; r9 3,18 ball
P1 exit 1,5; r9 shot 2.5,0.2

Variante con otra pica
area: P1 0,1; pole 0,3; L1 0,13
L1 shot P1
variante area: P1 0,1; pole 0,3 2,3; L1 0,13
L1 shot P1

Portería de picas, y otro portero espera al lado
area: P1 0,9; P2 6,9; pole -2.6,9 2.6,9; L1 0,18
L1 shot 2,9; P1 dive 2,9; P1 gk P2; P2 gk P1; L1 shot P1

El portero bloca junto a un rival y saca
medio: P1 0,1; P2 -15,28; c7 24,9; r9 2,7
c7 lob 1,4.5; P1 exit 1,4.2; 1,4.2 catch 1.2,5.6; r9 hthrow P2

Cuadrado de conos alrededor y relevo
area: P1 0,4; P2 8,4; cone -2.5,2 2.5,2 -2.5,6.5 2.5,6.5; EP 0,11 ball
EP shot P1; P2 gk P1; EP shot P1

Córner entre rivales, y el portero saca desde allí
medio: P1 0,1; L1 33.5,0.6; r1 -1.5,5; r2 2.5,5
L1 lob r2; P1 exit r2; r2 hroll -24,14

El rival pasa antes de que llegue el portero, que quita el balón al otro
area: P1 0,1.5; L1 -12,14; r1 2,10; r2 -4,6
P1 exit r1; r1 pass r2; P1 exit r2; r2 hroll L1

El primer centro es del portero, y el segundo lo remata el rival aunque sale
area: P1 0,1; L1 19,8; r1 1.5,6
L1 lob r1; P1 exit r1; 1.5,6 gk 0,1; L1 lob r1; P1 exit r1; r1 shot -2,0.2

El que para va al final de la fila
area: P1 0,1; P2 6,1; P3 7.6,1; L1 0,12
L1 shot P1; P1 gk 9.2,1; P2 gk P1

Dos vallas, una detrás de otra
area: P1 -3,1.5; hurdle -1.4,1.5 0.6,1.5
P1 gk hurdle.2

Otro portero dentro, junto al palo, y una pareja a un lado
area: P1 0,1; P2 3.2,0.8; P3 14,6; P4 14,13
P3 pass P4; P4 pass P3

Un portero espera entre dos porterías
libre: P1 -9,5.5; P2 0,4; L1 -9,16; goal -9,4 9,4
L1 shot P1

Salida entre pases rasos
area: P1 0,1.5; L1 -5,13; L2 6,11
P1 exit -3,8; L1 pass L2

Centro con la mano entre rivales
area: P1 0,1; EP 12,7; L1 -14,14; r1 1.5,6; r2 -2,5
EP hthrow r1; P1 exit r1; r1 hroll L1

Pase al hueco, que es del portero aunque haya un compañero cerca
area: P1 0,2; c2 -1.6,9; L1 3,20; L2 14,18
L1 pass -0.5,7.6; P1 exit -0.5,7.6; -0.5,7.6 hthrow L2; L1 pass c2; P1 exit 0,6.6; c2 hthrow L2

Una puerta de conos a cada lado, y el portero sale tres pasos
area: P1 0,1; PE1 0,-3.5; cone -8,10 -6.4,10 6.4,10 8,10; r1 4,11; r2 5,11.5; L1 4,16
P1 gk 2.6,5.8; L1 shot 2.6,5.8

Puerta de conos a un lado y dos rivales en diagonal
area: P1 0.3,1.2; cone -3.4,7 -1.6,7; r1 1.4,2; r2 2.8,4.8

Aros en diagonal
area: P1 0,2; ring 1,3.4 2,4.8 3,6.2; L1 4,14
P1 gk ring.3; L1 htense ring.3

El portero se gira entre dos lanzadores
libre: P1 0,10; L1 0,18; L2 0,2
L2 pass P1; P1 pass L1

Otro portero juega al hueco
area: P1 0,1; P2 0,16
P2 pass 1,8; P1 exit 1,8

Balón tenso con la mano, entre el portero y un rival
area: P1 0,1; EP 0,14; r9 1.5,7
EP htense r9; P1 exit r9; r9 hroll EP

Centro con la mano que remata un compañero, y el portero sale tras su propio saque
area: P1 0,1; EP 13,8; c9 1.5,6; r4 -3,7
EP hthrow c9; c9 shot P1; P1 hthrow EP; P1 exit EP

Los porteros cambian de portería
area: P1 0,1; goal 0,24; P2 0,21; PE1 0,26
P1 shot P2; P1 gk P2; P2 gk P1; P1 shot P2

Disparo a la otra portería, cuyo portero se aparta
medio: P1 0,1; goal 0,36; P2 0,34; L1 9,22
L1 shot 1.8,35.8; P2 gk 7,34

Una mini portería con dos porteros, y otra vacía
area: P1 0,1; minigoal -18,14 18,14; P2 -16.4,14; P3 -18,18; L1 -6,14
L1 shot P2; P2 gk -18,10; P3 gk P2; L1 shot 16.5,13.5

Tres balones en fila, y el portero saca a un aro
area: P1 0,1; L1 -3.5,18.5; ball -2,17.5 0,17.5 2,17.5; ring -12,21 12,21
ball.3 shot P1; P1 hthrow ring

Un compañero en un palo, y otro portero espera junto al otro
area: P1 0,1; P2 -4.3,0.7; c3 3.3,0.8; r9 2,9
r9 shot c3; P1 dive c3; r9 shot P2; P1 dive -2.7,0.8

Tres parejas en paralelo
libre: P1 -12,5; P2 0,5; P3 12,5; L1 -12,13; L2 0,13; L3 12,13
L1 hthrow P1; P1 hroll L1; L2 hthrow P2; P2 hroll L2

Dos rivales entre dos porteros
libre: P1 0,3; P2 0,19; ra -2,10; rb 2,12
P1 pass P2; ra run 0,17

Dos columnas de lanzadores
area: P1 0,1; L1 -6,14; L2 -6,17; L3 -6,20; L4 6,14; L5 6,17; L6 6,20
L1 shot P1; L4 shot P1

Vuelve de un balón, y otro portero espera más cerca
area: P1 0,1; P2 5.6,0.9; ball -2.9,3 2.9,3
P1 dive ball.2; ball.2 gk P1; P1 dive ball

Dos puertas de picas, una a cada lado del portero
area: P1 0,8; EP 0,17; pole -5.5,8 -2.8,8 2.8,8 5.5,8
EP shot -4.1,8.3; P1 gk -4.1,8.3; EP shot 4.1,8.3; -4.1,8.3 gk 4.1,8.3

Circuito de dos tramos, con una valla en el segundo
area: P1 12,9; L1 -4,13; ladder 9.5,9; cone 7,9; hurdle 3.6,5.2
P1 gk cone; cone gk 0.3,1.4; L1 shot 0.3,1.4

Vallas desde la frontal hacia la portería
area: P1 -9,15; L1 6,14; hurdle -9,12.6 -9,10.8; ladder -5,6.8
P1 gk -8.8,8.6; -8.8,8.6 gk -0.6,1.6; L1 shot -0.6,1.6

Un rival presiona de lejos, y se queda a unos metros
medio: P1 0,4.8; c2 18,17; c3 -3,42; r9 8.8,18.9
c2 pass P1; r9 run 3.4,9.7; P1 lob c3

Otro portero presiona al que tiene el balón
area: P1 0,3; P2 -8,12; P3 6,12
P2 pass P1; P3 run 0.6,4; P1 pass P2

El rival presiona al portero antes del primer pase
medio: P1 -0.6,3.7; c2 1.8,17; r9 -2.2,11.3
r9 run -0.9,6.2; P1 pass c2

Dos porteros corren cada uno a un cono, y allí sigue el juego
area: P1 -5,6; P2 -5,10; cone 5,6 5,10
P1 gk cone; P2 gk cone.2; cone htense cone.2

Portería de picas, y un lanzador a cada lado
libre: P1 0,10; pole -3,10 3,10; L1 0,-1; L2 1,22
L1 shot 2,10; P1 dive 2,10; L2 shot 2,10; P1 dive 2,10

Dos porteros frente a frente se disparan
libre: P1 -12,11; P2 12,11
P1 shot 13,8; P2 dive 12.2,9; P2 volley P1

Un rival amaga, y el otro dispara
area: P1 1.6,1.1; ball -5.7,20.4; r1 -7.4,22.3; r2 -4.1,23.1
r1 run -1.6,17.8; ball shot -2.9,0.3; P1 dive -2.2,1.2

Volea, y después un balón raso al que sale el portero
area: P1 0,1; P2 0,9; L2 9,9
P2 volley P1; L2 pass 2,5; P1 exit 2,5

Centro, saque y disparo a la otra portería
area: P1 0,1; goal 0,25; P2 0,23.7; c7 22,8; r9 4,14
c7 lob 2,5; P1 exit 2,5; 2,5 hthrow r9; r9 shot -3,24.9; P2 dive -2.6,23.7

Toca uno de tres conos que están delante
area: P1 0.1,1.9; PE1 0.3,-3.5; cone -2.6,4.2 0.2,4.8 2.7,4; L1 -7.4,11; L2 0.6,13.8; L3 7.9,10.6
P1 gk cone; cone gk P1; L3 shot 2.8,0.2; P1 dive 2.5,1.4

Dos porteros se reparten la portería
area: pole 0.1,0.4; P1 -1.9,1; P2 1.8,1.2; P3 4.8,-1.2; L1 -4.2,10.8; L2 3.9,11.4
L1 shot P1; L2 shot P2

Dos conos delante, y un rival detrás de los lanzadores
area: P1 0.2,4.2; cone -2.1,5.9 2.7,6.2; L1 -7,11.2; L2 6.8,11.6; r9 1.2,19.5
L1 pass P1; P1 pass L2

Un rival regatea a dos maniquíes
area: P1 -3.3,0.9; r9 9.2,25.3; dummy 7.8,21.7 8.4,17.9
r9 dribble 5.8,13.2; P1 exit 3.8,8.7; 5.8,13.2 shot -3.3,0.2

Triángulo de porteros
libre: P1 -9.2,18.7; P2 1.1,3.2; P3 11.1,18
P1 pass P2; P2 pass P3; P3 pass P1

Rondo dentro de un cuadrado de conos
libre: P1 -5.6,15.3; P2 6,4.3; P3 0.6,9.7; cone -8,3 8,3 8,17 -8,17
P1 pass P2; P2 pass P1

Dos porteros corren a por el mismo balón
area: P1 -5,8; P2 5,8; EP 0,15
EP hroll 0,9; P1 exit 0,9; P2 exit 0,9

Caída por encima de una valla
area: P1 -2.5,1.5; hurdle -1.2,1.5; EP 3,7
EP hroll 1.8,1.5; P1 dive 1.8,1.5

Dos porteros pasan por turnos a un tercero, entre dos conos
area: P1 -2.6,8; P2 -2.9,13.3 ball; P3 3.1,13 ball; cone -3.2,7.2 3.5,7.5
P2 pass P1; P1 pass P2; P1 gk cone.2; P3 pass 2.9,8.7; 2.9,8.7 pass P3

Otro portero carga la máquina
area: P1 -0.1,0.9; P2 5,0.4; P3 1.9,15.9; cannon 0.4,14.6; ball 3.1,16.3 3.9,15.7 3.6,16.9
cannon shot -2.8,0.3; P1 deflect -6.3,3.7

Cuatro balones en fila, y dispara uno solo
area: P1 0,1.1; ball -4.1,9.9 -1.3,10.8 1.6,10.7 4.4,9.8; c2 0.3,14.1
ball shot -3,0.3; ball.2 shot P1; ball.3 shot P1; ball.4 shot 3.1,0.3

El portero sale del palo, y el disparo va adonde estaba
area: P1 -3,0.9; EP 0.5,13
P1 gk 0.2,1.7; EP shot P1; 0.2,1.7 dive P1

Tres porteros alrededor de otro
libre: P1 0.4,11.3; P2 -9.4,8.1 ball; P3 8.7,6.9 ball; P4 1.3,21.8 ball
P2 htense P1; P1 hroll P2; P3 htense P1; P1 hroll P3; P4 htense P1; P1 hroll P4

Dos porterías de conos, frente a frente
libre: P1 -8.6,10.9 ball; P2 8.5,11.1; P3 0.7,17.4; cone -9.2,8.1 -9,13.6 9.4,8.3 9.1,13.4; ball 1.6,18.2 -0.4,18.1
P1 hthrow cone.4; P2 dive cone.4; P2 hthrow cone; P1 dive cone

Dos porterías de conos a los lados, y los porteros se lanzan
libre: P1 -8.6,11; P2 8.5,11; cone -9,8 -9,13.5 9,8 9,13.5
P1 hthrow 9,12.6; P2 dive 8.3,13; P2 hthrow -9,8.6; P1 dive -8.4,8.5

Dos colas de porteros, frente a frente
libre: P1 -8.1,10.4 ball; P2 -10.6,10.9; P3 8.3,10.1; P4 10.9,10.5; cone -7.2,11.6 7.3,11.5
P1 hthrow P3; P1 gk 12.9,11

Sale entre dos picas, y dos porteros esperan lejos del palo
area: P1 0.4,1.8; P2 -8.9,-1.7; P3 -11,-1.4; EP 6.8,19.8; pole -2.2,4.4 2.8,4.7
EP lob 0.9,7.8; P1 exit 0.9,7.8; P1 gk -13,-1.5

Portería de conos, dos porteros esperan detrás, y se dispara con más balones
libre: P1 0.2,12; P2 -1.1,16.2; P3 1.6,16.4; L1 0.4,3 ball; ball 1.6,2.4 1.9,3.4; cone -2.6,12.1 2.8,12
L1 shot -1.9,12; P1 dive -1.9,12

Dos porteros esperan a los lados de una portería, y otro junto a la de enfrente
medio: P1 0,1.4; P2 -6.9,-1.2; P3 6.6,-0.8; P4 7.1,23.6; EP 0,10; goal 0,26
EP bounce 2.5,1.4; P1 dive 2.5,1.4

Los porteros rotan de una fase a otra
area: P1 0,1.3; P2 6.1,1.2; P3 0.2,14.2 ball
fase area: P1 0,1.3; P2 6.1,1.2; P3 0.2,14.2 ball
P3 shot 2.5,0.2; P1 dive 2.5,0.2
fase area: P1 0,14.2; P2 0,1.3; P3 6.1,1.2 ball
P1 volley P2

La otra portería está lejos, a un lado
medio: P1 0,1; goal -22,33; P2 -22,31.5; L1 -4,22
L1 shot -22,32.8

Dos porterías, espalda con espalda
medio: P1 0,20.4; P2 0,26.9; P3 6.4,26.8; goal 0,22 0,25.2; L1 1,8; L2 -1.5,39
L1 shot 2.4,21.6; P1 dive 2.4,21.6; L2 shot -2.2,25.8; P2 dive -2.2,25.8

Dos porteros corren en paralelo sobre vallas
libre: P1 -17.4,8.2; P2 -16.9,13.9; P3 -21,7.8; EP 10.9,10.7; hurdle -9.6,7.7 -3.3,7.8 -10.1,13.8 -4,13.8
P1 gk 5.1,8; P2 gk 4.9,13.7

Cruz de conos alrededor del portero
libre: P1 0.3,11.4; P2 18.3,11.3 ball; cone 0.4,1.7 9,11.1 -0.1,20 -9.2,11.3
P1 gk cone.4; cone.4 gk P1; P1 gk cone; P2 htense P1

El portero bloca un balón a cada lado, y otro espera junto al segundo
area: P1 0,2; P2 6.3,0.8; EP 0,9
EP hroll -3,3; P1 catch -3,3; EP hroll 3.4,3; P1 catch 3.4,3

Los porteros cambian de sitio entre dos fases, y la caída sigue atada al primero
area: P1 0,1.3; P2 6.1,1.2; L1 -4.7,12
fase area: P1 -8,2; P2 0,1.1; L1 -4.7,12
L1 shot 3.2,0.5; P1 dive 3.2,0.5

Dos penaltis, y al segundo llega otro rival
area: P1 0,0.4; ball 0,11; ra -0.9,13.2; rb 2.7,17.5
ball shot -2.9,0.1; P1 dive -2.9,0.1; rb run ball; ball shot 2.9,0.1

Dos porteros salen rectos, cada uno por su puerta de conos
area: P1 -5,3.6; P2 5,3.6; L1 -5,13.5; L2 5,13.5; cone -6.2,5.6 -3.8,5.6 3.8,5.6 6.2,5.6
P1 gk -5,7; L1 volley -5,7; P2 gk 5,7; L2 volley 5,7

Balones en fila: el lanzador va de uno a otro, y un portero espera al lado
area: P1 0,1; P2 -4.5,13; L1 0,13.2; ball -2.2,11.2 0,11.2 2.2,11.2
ball shot -2.6,0.2; L1 run ball.2; ball.2 shot P1

Quien se tiró en la primera portería va a la otra, y otro espera junto al palo
medio: P1 0,1.3; P2 0,28.6; P3 4.4,0.6; L1 -9,15; goal 0,30
L1 shot 2.7,0.2; P1 dive 2.7,0.2; L1 shot 2.7,29.8; P2 dive 2.7,29.8; 2.5,2 gk P2

Cerca de donde cae el portero hay un balón, que es de quien está a su lado
area: P1 0,1; L1 0,13; L2 -5,3; ball -4,2.4
L1 shot -2.5,0.2; P1 dive -2.5,0.6; ball pass L1

El rechace no lo dispara el portero, que está en el suelo
area: P1 0,1; r9 0,14; ball 0,11
r9 run ball; r9 shot 2.5,0.2; P1 dive 2.5,0.5; r9 run 2,3; 2.2,1.2 shot -2,0.2

Un portero corre a la portería para relevar al otro, y no a por el balón que se ha parado
area: P1 0,1; P2 -5,1; L1 0,11
L1 shot 2.5,0.2; P1 dive 2.5,0.5; P1 run -6.5,1; P2 run 0,1; L1 shot -2.5,0.2; P1 dive -2.5,0.5

Los compañeros se colocan de nuevo para la segunda fase
area: P1 0,1; c2 -8,12; c3 8,12
fase area: P1 0,1; c2 -8,12; c3 8,12
c2 pass c3; c3 shot P1
fase area: P1 0,1; c2b -5,14; c3b 5,14
c2b pass c3b; c3b shot P1

La única portería de un campo sin líneas
libre: goal 0,-4; P1 0,-2.5; L1 0,10
L1 shot 2.5,-3.8; P1 dive 2.3,-3

Cada uno pasa y se aparta, mirando al otro
libre: P1 -8,10; P2 8,10
P1 htense P2; P1 gk -8,13; P2 htense -8,13; P2 gk 8,13

El portero sale recto, lejos de la portería, a un pase que llega de un lado
medio: P1 0,13; r11 -30,28
r11 pass 2,21; P1 exit 2,20.6

Tres porteros pasan y siguen el balón
medio: P1 0,10; P2 -8,20; P3 8,20
P1 pass P2; P1 gk P2; P2 pass P3; P2 gk P3; P3 pass 0,10

El tiro acaba en la portería, junto a una pica
area: P1 0,1; pole 3.4,0; L1 0,14
L1 shot pole; P1 dive 2.6,0.6

Dos porterías en un campo sin líneas, y sus porteros salen hacia el centro
libre: P1 -20,2; P2 19,0; goal -20,0 20,0
P1 gk -16,6; P2 gk 15,4; P1 gkick -12,14

El balón va de un lado a otro, y lo siguen un portero delante de su portería y otro sin ella
libre: goal 0,-6; P1 0,2; P2 0,24; c7 -14,12; c11 14,12
c7 pass c11; P1 gk 3,2; P2 gk 4,21; c11 pass c7; 3,2 gk 0,2

Sale de su portería, despeja un centro y vuelve
libre: goal 0,-4; P1 0,-3; c7 25,3; r9 0,9
c7 lob 0,4; P1 exit 0,4; 0,4 punch 8,12; 0,4 gk 0,-3
`

export const drills: readonly Drill[] = written
  .trim()
  .split('\n\n')
  .map(drill => {
    const [name = '', ...boards] = drill.split(/\n(?=.*: )/)
    const [first, ...further] = boards.map(readBoard)
    const ph = further.map((board, at) => phase(`f${at}`, undefined, { board }))
    const isPhased = boards.some(board => board.startsWith('fase'))
    return { name, block: exercise([], { board: first, ph, ...(isPhased && { cx: true }) }) }
  })

function readBoard(text: string) {
  const [drawn = '', arrows] = text.split('\n')
  const [head = '', items = ''] = drawn.split(': ')
  const view = head.split(' ').at(-1)!
  return drawnBoard(view, items.split('; '), arrows?.split('; ') ?? [], head.startsWith('sigue') ? 2 : 1)
}
