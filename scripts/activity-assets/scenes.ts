/*
 * Composes complete background pictures and keeps them as SVG strings in two tables, one by theme
 * and one by library scene. An entry gives scene a list of layer fragments and one line of text
 * that names the figures. The function reads that text, moves low figures into the part of the
 * picture that stays visible, and joins everything into one file, layers first. Both tables are
 * built once, when the module loads, so later lookups find ready strings, and a mistake in one
 * entry that throws stops the whole module from loading.
 */
import type { SceneName } from '#activities/assets/ACTIVITY_LIBRARY.ts'
import type { ThemeName } from '#activities/assets/THEME_COLORS.ts'
import * as land from './landscape.ts'
import { box, dot, figure, line, oval, shape, svgFile, times } from './svg.ts'

/**
 * These layers are used often enough to go without a prefix, while the others are reached through
 * land. They are plain functions that don't use this, so taking them out of the namespace changes
 * nothing. Some names are short and general, range and ground for instance, so a local variable of
 * the same name would hide the layer inside its block.
 */
const { sky, sun, cloud, clouds, specks, hills, valley, ground, waves, range, bushes, pines, tree, tufts, shelf } = land

/** A wide board shows no more of a scene's lower edge, and has round buttons in its lower corners. */
const EDGE = { bottom: 825, top: 790, left: 110, right: 1400 }

/** Layers from back to front, and then the figures as "name x y size", with commas between them. */
function scene(layers: string[], figures: string): string {
  // A comma ends one figure and begins the next, so a name can't contain one. The order of the
  // text is kept, and with it the order of painting: in a crowded corner, the figure named later
  // covers the one before it. A name may come up more than once, as tropical-fish does in the
  // reef, and each mention is placed by itself. A comma at the end of the text isn't harmless,
  // since it adds one more entry with an empty name and zeros for its place and size.
  const drawn = figures.split(',').map((words) => {
    // Trimming is needed because a space follows each comma: without it " fish 1510 340 90" would
    // split into an empty name first and push fish into the numbers. Names use hyphens for the
    // same reason, as a space would end them early. Exactly one space belongs between the words,
    // because a second one makes an empty word that Number turns into 0, moving the later values
    // along. The defaults on the next line fill in only for missing numbers. A word that isn't a
    // number becomes NaN and passes straight through them.
    const [name = '', ...place] = words.trim().split(' ')
    const [x = 0, y = 0, size = 0] = place.map(Number)
    // A size may be negative, and its sign goes on to figure untouched, but the room a figure
    // takes up depends on its magnitude alone. For the whale with size -210, half is 105. Without
    // Math.abs it would be -105, and the limits for low figures would widen instead of narrowing,
    // from 215 and 1295 to 5 and 1505, letting such figures slide under the round buttons.
    const half = Math.abs(size) / 2
    // Only figures whose given y is below 790 on the picture share the height of the corner
    // buttons, so only they are moved sideways. x counts as the figure's middle, hence half on
    // both sides. The coral at 1470 with size 180 may go no further right than 1400 - 90, so it
    // lands at 1310, and a tulip at 80 with size 100 moves in to 160. A camel at y 790 exactly
    // keeps its x. Moving one figure doesn't move its neighbours, so check low groups near the
    // corners for overlaps after changing them.
    const free = y > EDGE.top ? Math.max(EDGE.left + half, Math.min(x, EDGE.right - half)) : x
    // y counts as the line a figure stands on, and nothing may stand lower than 825. Figures
    // written at 860 and 885 therefore end up level, and the difference between them has no effect
    // on the picture. Smaller values pass unchanged, so something on a shelf at 300 stays there.
    // The test for the sideways move uses the y from the text, not this limited one. Layers don't
    // pass through here at all and may run down to the canvas edge, as the ground has to.
    return figure(name, free, Math.min(y, EDGE.bottom), size)
  })
  // The layers come first because SVG paints in document order, which puts every figure in front
  // of the whole landscape. A figure can't stand behind a hill unless it is drawn as a layer. The
  // last argument scales the picture until it covers its frame and cuts off the excess evenly on
  // both sides. In a frame twice as wide as high, 800 of the 900 units remain, from 50 to 850, so
  // figures standing at 825 are still whole. In a 4 to 3 frame the sides go instead, leaving x
  // from 200 to 1400.
  return svgFile(land.WIDTH, land.HEIGHT, [...layers, ...drawn].join(''), 'xMidYMid slice')
}

/**
 * This sky must be the first layer of its scene, because it fills the whole canvas and would hide
 * whatever came before it. It also has to be defined above the tables: they call it while the
 * module is loading, and a const can't be read before its own line has run. The same holds for
 * EDGE, which scene reads on those calls.
 */
const day = () => sky('#8fd3f7', '#e6f7ff')

/**
 * The type demands one scene for each theme name. Within a list, later layers hide the unfinished
 * ends of earlier ones, so moving a line can expose them. In BLUE the stalks start at y 910 and
 * the sand after them covers their feet, while the bubbles come last to float over everything. In
 * RED the sand oval lies on a slightly larger white one, which leaves a rim of 22 units at the
 * top, and the curtains follow the bunting to cover its outer ends. In PURPLE the craters need the
 * pale hill beneath them.
 */
export const THEME_SCENES: Record<ThemeName, string> = {
  BLUE: scene(
    [
      sky('#b5e9fb', '#4fb3e3'),
      land.rays(),
      valley(760, 220, '#47a3d6'),
      hills(800, 60, '#3990c6'),
      land.stalks('#2bb39a', 300),
      hills(850, -40, '#f3dfa8'),
      land.bubbles(),
    ],
    'spouting-whale 190 250 -210, tropical-fish 1420 220 120, fish 1510 340 90, turtle 1400 540 150, jellyfish 130 520 110, octopus 240 860 160, crab 1200 885 100, coral 1470 870 180, spiral-shell 470 885 64',
  ),
  GREEN: scene(
    [
      sky('#bdebf5', '#f1fbe4'),
      sun(1430, 130),
      clouds(),
      hills(620, 110, '#b9e49a'),
      hills(700, -90, '#93d478'),
      tree(140, 740, 400, '#4caf6a'),
      tree(1500, 720, 260, '#5dba6e'),
      hills(810, 50, '#6cc162'),
      tufts(830, '#4ba64f'),
    ],
    'butterfly 380 360 80, honeybee 1390 400 76, ewe 1330 800 140, rabbit 290 865 -120, sunflower 1530 890 150, tulip 80 885 100, blossom 1170 890 70, lady-beetle 520 885 48',
  ),
  PURPLE: scene(
    [
      sky('#2f2466', '#8468c4'),
      specks(110, 760),
      oval(300, 480, 520, 150, '#c9a6f5', 0.1),
      oval(1300, 280, 460, 130, '#f5a6dc', 0.1),
      valley(810, 130, '#6650a8'),
      hills(840, 50, '#b5a2e3'),
      land.craters(860, '#9985d1'),
    ],
    'ringed-planet 190 290 220, rocket 1430 330 170, comet 1170 130 90, glowing-star 100 520 66, flying-saucer 1460 600 130, satellite 470 130 84, alien-monster 210 820 110, telescope 1330 870 120',
  ),
  ORANGE: scene(
    [
      sky('#ffc98a', '#fff1d1'),
      sun(250, 170, '#fff3b0', 80),
      land.peak(1330, 680, 260, '#eeb06a'),
      land.peak(1080, 680, 150, '#f2bd7e'),
      hills(660, 70, '#f8cf8a'),
      hills(750, -100, '#f3b968'),
      hills(840, 60, '#e9a250'),
    ],
    'eagle 1380 220 110, cactus 130 810 270, cactus 1530 860 170, camel 1330 790 180, palm-tree 340 700 130, lizard 420 885 80, snake 1130 885 84, rock 60 900 110',
  ),
  RED: scene(
    [
      sky('#ffe3dc', '#fff6ea'),
      land.stripes('#ffd0c8'),
      ground(740, '#c9524e'),
      oval(800, 860, 860, 130, '#fff'),
      oval(800, 868, 820, 116, '#f7d9a0'),
      land.bunting(40),
      land.curtains('#e2504a', '#bd3636'),
    ],
    'elephant 230 860 -210, seal 1370 860 170, balloon 250 520 110, balloon 1370 480 -100, top-hat 480 885 84, popcorn 1540 890 100, drum 1150 888 90',
  ),
}

/**
 * The type demands one drawing for each scene name. Heights in the figure text must match the
 * layers: the microscope's 772 puts it on the worktop that starts at 770, and the fire's 320 sets
 * it just inside the crater, 450 above the volcano's foot at 760. Order does the rest. On the farm
 * the grass starts at 765 and hides the feet of a fence standing at 770, and in the stadium the
 * stands, from 470 down, cover floodlight poles that end at 490. The sun among the planets is
 * centred off the canvas at -60, so its disc reaches only to x 170.
 */
export const LIBRARY_DRAWINGS: Record<SceneName, string> = {
  beach: scene(
    [
      day(),
      sun(1420, 140),
      clouds(),
      ground(540, '#4cbbe8'),
      waves(620, '#6fd0ee'),
      waves(700, '#fff', 320),
      hills(740, 40, '#fbe5ae'),
      hills(850, -30, '#f5d692'),
    ],
    'palm-tree 130 800 400, sailboat 1270 580 130, dolphin 420 650 100, umbrella-on-ground 1440 860 240, crab 360 870 90, spiral-shell 1160 880 60, kite 1480 400 100',
  ),
  reef: scene(
    [
      sky('#5fe0d8', '#1682b0'),
      land.rays(),
      bushes(790, 120, '#1a76a3'),
      land.stalks('#f58fb0', 260),
      valley(870, 170, '#7d6bc4'),
      hills(880, 20, '#f0d9b0'),
      land.bubbles(),
    ],
    'coral 130 760 240, coral 1470 790 -260, tropical-fish 220 330 -130, tropical-fish 100 430 -80, blowfish 1440 400 120, shark 1350 190 170, squid 110 170 110, lobster 400 885 100, spiral-shell 1200 885 70',
  ),
  pond: scene(
    [
      sky('#c4ecf0', '#f3fbe9'),
      clouds(),
      bushes(520, 110, '#a5d894'),
      hills(580, 30, '#84c873'),
      oval(800, 790, 860, 190, '#7ccbe6'),
      oval(800, 810, 700, 130, '#98daee'),
      oval(290, 850, 110, 26, '#4fae62'),
      oval(1180, 860, 80, 20, '#4fae62'),
      land.stalks('#3f9a55', 340),
    ],
    'frog 290 850 110, duck 1330 760 140, swan 250 710 -150, lotus 1180 865 90, butterfly 1430 330 80, turtle 1480 880 110, herb 60 600 130',
  ),
  jungle: scene(
    [
      sky('#a4e0a0', '#e5f7c8'),
      land.trunks('#93cc8c', [260, 420, 1150, 1320]),
      bushes(690, 150, '#6dbb73'),
      land.trunks('#7b5a3c', [50, 1490]),
      land.vines('#3d9a57'),
      land.canopy(150, '#2f8a50'),
      bushes(850, 110, '#2f8a50'),
    ],
    'monkey 190 470 -170, parrot 1410 380 150, sloth 1290 240 140, tiger 260 850 -220, snake 1370 850 130, hibiscus 70 880 100, hibiscus 1540 870 90, butterfly 400 300 64',
  ),
  savanna: scene(
    [
      sky('#ffb877', '#fff0c2'),
      sun(1210, 520, '#fff5c0', 100),
      land.peak(420, 640, 200, '#dba583', '#fff3e2'),
      hills(630, 20, '#ecc878'),
      land.acacia(170, 700, 340, '#7d9a45'),
      land.acacia(1470, 660, 210, '#93a955'),
      hills(760, -40, '#dfb25a'),
      tufts(790, '#b98c38'),
    ],
    'giraffe 1420 850 310, elephant 200 860 -230, zebra 430 800 -130, rhinoceros 1170 860 140, flamingo 1560 880 110, eagle 1330 190 80',
  ),
  farm: scene(
    [
      day(),
      sun(170, 130),
      clouds(),
      hills(590, -80, '#ead27a'),
      hills(670, 70, '#a4d879'),
      land.barn(1400, 700),
      land.fence(770, '#fff'),
      ground(765, '#7cc464'),
      tufts(810, '#58a74d'),
    ],
    'tractor 180 670 -150, cow 190 870 -200, pig 430 880 -120, rooster 1520 870 120, baby-chick 1420 880 56, horse 1230 870 180, sheaf-of-rice 50 760 110',
  ),
  orchard: scene(
    [
      sky('#cdeefa', '#fff7e0'),
      clouds(),
      hills(640, 40, '#c3e59a'),
      times(7, (i) => tree(380 + i * 140, 670, 120, '#9fd382')),
      hills(720, -30, '#9bd274'),
      tree(160, 820, 560, '#56b05f', '#ee4b45'),
      tree(1450, 820, 520, '#6fba55', '#ffd24a'),
      hills(840, 20, '#7cc062'),
    ],
    'basket 340 880 120, red-apple 450 885 54, pear 1220 885 60, bird 1300 300 80, honeybee 440 330 56, hedgehog 1520 885 100, cherries 80 880 60',
  ),
  garden: scene(
    [
      sky('#bfe6ff', '#fdf0f5'),
      sun(180, 150),
      cloud(1250, 130),
      bushes(620, 100, '#86cc84'),
      land.fence(740, '#fff6e8'),
      ground(735, '#8fd070'),
      oval(200, 880, 360, 70, '#9a6a48'),
      oval(1420, 880, 360, 70, '#9a6a48'),
    ],
    'house-with-garden 1440 640 260, sunflower 100 860 260, tulip 260 875 120, rose 370 885 100, seedling 1220 880 80, carrot 1340 885 90, potted-plant 1510 880 150, butterfly 300 430 76',
  ),
  forest: scene(
    [
      sky('#d3f0e0', '#f6fbe0'),
      land.rays('#ffe066'),
      pines(640, 300, '#a9d8b4'),
      pines(740, 380, '#72ba8c'),
      hills(790, 30, '#5aa763'),
      land.trunks('#7b573b', [30, 1520]),
      land.canopy(130, '#3f8f5c'),
      hills(860, -20, '#468f50'),
    ],
    'deer 240 850 -230, owl 1480 400 120, chipmunk 130 420 -100, fox 1370 850 120, mushroom 1520 885 90, mushroom 430 885 60, hedgehog 1190 885 84',
  ),
  autumn: scene(
    [
      sky('#ffe2b8', '#fff8e8'),
      clouds(),
      valley(680, 130, '#f0c98a'),
      tree(360, 690, 220, '#f2b33d'),
      tree(1260, 690, 240, '#d9603b'),
      hills(750, 50, '#dfae5e'),
      tree(110, 820, 540, '#ec7f35'),
      tree(1510, 830, 500, '#f2b33d'),
      hills(850, -30, '#c98a45'),
    ],
    'maple-leaf 400 300 70, fallen-leaf 1210 250 80, maple-leaf 1130 880 56, chipmunk 260 870 -120, chestnut 380 880 50, hedgehog 1340 875 110, mushroom 60 890 80',
  ),
  snow: scene(
    [
      sky('#a9cdef', '#eef6ff'),
      pines(660, 220, '#bcd6ea'),
      hills(670, 70, '#e3effa'),
      hills(760, -90, '#f3f8fe'),
      hills(850, 50, '#fff'),
      specks(90, 800, '#fff', 7),
    ],
    'evergreen-tree 100 780 300, evergreen-tree 1530 720 200, house 1350 700 150, snowman 290 870 220, sled 1380 870 140, snowflake 230 220 80, snowflake 1400 240 100, rabbit 1160 880 80',
  ),
  polarIce: scene(
    [
      sky('#27507f', '#b6e6f0'),
      specks(50, 300),
      line('M-40 240C300 40 560 260 900 130S1400 60 1660 200', '#7cf5c4', 90, 'opacity=".25"'),
      range(660, 280, '#d6effa', '#fff'),
      ground(650, '#3d8fc0'),
      shape('M0 760l330 -20l170 70l-70 90H0ZM1600 740l-360 10l-130 80l90 70h400Z', '#f4fbff'),
      shape('M690 820l150 -8l50 28l-170 14Z', '#e1f3fc'),
    ],
    'penguin 110 840 -150, penguin 240 860 -110, penguin 340 850 70, sled 1480 830 140, seal 1290 860 130, spouting-whale 1150 720 110, snowflake 1480 330 60',
  ),
  mountains: scene(
    [
      sky('#79c0f2', '#e9f6ff'),
      clouds(),
      range(700, 560, '#9db4d6', '#fff'),
      range(760, 330, '#7793bb'),
      pines(790, 130, '#4f9a78'),
      valley(860, 110, '#8ccb72'),
      line('M1100 0L1600 190', '#4c5b75', 4),
    ],
    'mountain-cableway 1420 235 130, eagle 420 210 -90, goat 170 790 -140, cow 1400 830 140, hut 1540 780 120, blossom 380 880 56, evergreen-tree 50 860 160',
  ),
  volcano: scene(
    [
      sky('#e8866f', '#ffe2b0'),
      cloud(300, 150, 1.1, '#f7c3a8'),
      range(720, 240, '#c98a80'),
      land.volcano(1320, 760),
      hills(770, 40, '#7d5a5c'),
      line('M1330 790q-90 40 -260 50t-300 70', '#ff8a3d', 26),
      valley(900, 110, '#55404a'),
    ],
    'fire 1320 320 110, palm-tree 110 810 270, palm-tree 280 830 -170, rock 1500 870 140, rock 430 890 80, lizard 1330 880 80, eagle 200 350 -90',
  ),
  dinosaurs: scene(
    [
      sky('#bfe8d8', '#fdf5cf'),
      sun(1380, 150, '#fff2a8'),
      range(660, 300, '#b3c9a8'),
      bushes(690, 80, '#93c67f'),
      oval(800, 760, 380, 36, '#8fd6e0'),
      valley(830, 110, '#74b35e'),
      tufts(850, '#4f9147'),
    ],
    'volcano 1180 640 170, palm-tree 1530 760 300, sauropod 190 830 -380, t-rex 1370 865 250, nest-with-eggs 470 885 90, bone 1130 888 60, herb 40 890 120',
  ),
  camp: scene(
    [
      sky('#7d8fd6', '#ffd9b0'),
      specks(30, 220),
      range(640, 340, '#9a8fc4'),
      pines(670, 170, '#5f7fa0'),
      ground(670, '#8fbfe0'),
      valley(810, 110, '#5c9a68'),
      hills(870, 20, '#4a8558'),
    ],
    'evergreen-tree 70 740 300, tent 260 850 260, fire 1300 850 110, wood 1300 885 80, canoe 1130 750 130, backpack 460 880 80, evergreen-tree 1510 830 330, crescent-moon 1400 180 100',
  ),
  rainbow: scene(
    [
      sky('#b7e3ff', '#fdf3ff'),
      land.rainbow(),
      cloud(150, 640, 1.7),
      cloud(1450, 640, 1.7),
      hills(760, -60, '#b5e69a'),
      hills(840, 70, '#8dd67c'),
    ],
    'sun-with-face 130 210 170, unicorn 1430 850 180, butterfly 1470 200 90, tulip 90 880 100, blossom 220 875 76, rabbit 370 875 -100, hibiscus 1230 885 66',
  ),
  night: scene(
    [
      sky('#14204d', '#41579e'),
      specks(120, 620),
      sun(1380, 170, '#fff6cf', 70),
      hills(680, 90, '#2f4280'),
      pines(780, 200, '#223266'),
      tree(130, 850, 520, '#1b4a55'),
      hills(850, -30, '#182550'),
    ],
    'owl 190 520 110, bat 1200 300 90, house 1440 840 190, cat 1260 875 90, glowing-star 480 140 50, star 1530 400 40, hedgehog 350 885 -80',
  ),
  moon: scene(
    [
      sky('#0d1230', '#2a3260'),
      specks(140, 700),
      range(740, 170, '#646b88'),
      hills(730, 40, '#9298ae'),
      hills(810, -50, '#bcc1d1'),
      land.craters(815, '#9ba1b6'),
    ],
    'globe-showing-europe-africa 1380 290 210, rocket 190 760 260, astronaut 1400 850 160, triangular-flag 1240 840 120, satellite 240 220 110, rock 440 880 70, comet 1080 120 66',
  ),
  planets: scene(
    [
      sky('#101a4a', '#1f4a8a'),
      specks(150, 900),
      times(5, (i) => line(`M${i * 330 + 240} 0q${180 + i * 20} 450 0 900`, '#fff', 2, 'opacity=".16"')),
      sun(-60, 450, '#ffc23c', 230),
      dot(440, 790, 44, '#e2764a'),
      dot(1130, 830, 86, '#e3b98a') + line('M1056 806h148M1054 848h152', '#c08a5a', 14),
      dot(1520, 520, 52, '#6fc8f0'),
    ],
    'ringed-planet 1400 290 250, globe-showing-americas 400 200 130, full-moon 510 110 44, rocket 1440 830 130, comet 1030 130 84, flying-saucer 220 850 100',
  ),
  city: scene(
    [
      day(),
      clouds(),
      land.skyline(740, 520, '#bcd7ee'),
      land.skyline(760, 330, '#86a9d1', '#eaf6ff'),
      ground(755, '#d5dae2'),
      land.road(790, '#66708a', '#fff'),
    ],
    'helicopter 1180 170 120, bus 220 850 -190, taxi 1380 890 150, automobile 1130 840 110, bicycle 470 790 80, deciduous-tree 1530 780 160, vertical-traffic-light 50 740 90',
  ),
  railway: scene(
    [
      sky('#a5dcf5', '#fdf7df'),
      clouds(),
      range(640, 300, '#b7cfdc', '#fff'),
      hills(660, -70, '#b4dd8c'),
      hills(740, 40, '#8fcb70'),
      ground(800, '#77b85f'),
      land.rails(820),
      cloud(130, 560, 0.5) + cloud(230, 490, 0.7),
    ],
    'locomotive 150 822 220, railway-car 360 822 190, railway-car 545 822 190, house 1440 780 180, deciduous-tree 1560 800 190, ewe 1240 760 80, cow 1120 720 76',
  ),
  harbour: scene(
    [
      sky('#9fd4f0', '#fff0dc'),
      clouds(),
      valley(620, 110, '#a9cfb8'),
      ground(600, '#57b0dc'),
      oval(1500, 650, 220, 60, '#8b93a3'),
      land.lighthouse(1470, 620),
      waves(700, '#429ed0', 160),
      land.planks(820, '#c79a68', '#a67a4c'),
    ],
    'ship 210 700 -280, sailboat 1190 690 140, speedboat 520 780 -110, anchor 1480 885 130, ring-buoy 110 885 110, bird 1320 850 70, fish 1080 790 56',
  ),
  airport: scene(
    [
      sky('#6fbdf2', '#e9f7ff'),
      clouds(),
      land.skyline(690, 120, '#c3dcef'),
      ground(685, '#a3d484'),
      box(1130, 590, 470, 110, '#e9eef5', 14) + box(1150, 615, 450, 46, '#7cc0e6', 6),
      land.tower(1480, 700),
      land.road(770, '#717b92', '#fff'),
    ],
    'airplane 220 330 230, small-airplane 250 860 -200, helicopter 1330 200 110, bus 1250 780 110, luggage 1500 880 96, triangular-flag 70 750 90',
  ),
  castle: scene(
    [
      sky('#c2c6f7', '#ffeaf0'),
      clouds(),
      range(680, 260, '#bdb4e3'),
      valley(740, 190, '#a2d48c'),
      hills(810, -40, '#7fc172'),
      shape('M190 570q40 160 300 210t130 120h190q40 -120 -270 -160t-290 -170Z', '#f0dcae'),
    ],
    'castle 220 590 340, dragon 1400 350 230, horse 1280 860 150, shield 1500 880 100, crown 110 875 84, evergreen-tree 1530 640 170, evergreen-tree 1410 640 120',
  ),
  treasureIsland: scene(
    [
      sky('#7fd6e8', '#fff6d6'),
      sun(200, 140),
      cloud(1000, 100, 0.7),
      ground(560, '#33b5cf'),
      waves(680, '#5ccbdb', 260),
      oval(1400, 860, 640, 170, '#fff', 0.6),
      oval(1420, 870, 600, 155, '#f8dfa0'),
      line('M960 870q90 -70 180 -30t130 -30', '#b5713c', 6, 'stroke-dasharray="4 20"') +
        line('M1280 780l40 34m0 -34l-40 34', '#d23b3b', 10),
    ],
    'palm-tree 1490 780 -380, parrot 1330 480 100, sailboat 200 660 220, pirate-flag 1230 750 110, coin 1400 870 60, gem-stone 1470 880 60, world-map 1550 870 80, shark 300 850 -130',
  ),
  fair: scene(
    [
      sky('#8d7fdb', '#ffd3c2'),
      specks(40, 300),
      bushes(700, 90, '#9b8ac9'),
      hills(740, 20, '#8cc97e'),
      oval(800, 900, 620, 110, '#f3dcae'),
      land.bunting(10),
    ],
    'ferris-wheel 200 780 430, circus-tent 1400 790 320, popcorn 1170 885 84, carousel-horse 440 860 140, balloon 1500 380 100, lollipop 1540 890 90, soft-ice-cream 70 890 90',
  ),
  stadium: scene(
    [
      day(),
      cloud(800, 100, 0.7),
      land.floodlight(170) + land.floodlight(1430),
      land.stands(660, '#b9c6dc'),
      ground(660, '#63bd62'),
      times(4, (i) => shape(`M${i * 400} 660h200l${i * 120 - 120} 240h-260Z`, '#fff', 0.1)),
      line('M0 690H1600M800 690V900M560 800a240 60 0 1 0 480 0a240 60 0 1 0 -480 0', '#fff', 5, 'opacity=".7"'),
    ],
    'goal-net 140 830 220, soccer-ball 370 870 80, trophy 1470 870 160, sports-medal 1320 880 84, triangular-flag 1570 720 90, stopwatch 1190 885 66',
  ),
  music: scene(
    [
      sky('#3d3a8a', '#8a7ad6'),
      shape('M330 0h70l420 780H360ZM1270 0h-70l-420 780h460Z', '#fff6c9', 0.12),
      times(5, (i) =>
        line(
          `M0 ${170 + i * 20}C500 ${40 + i * 20} 1000 ${270 + i * 20} 1600 ${110 + i * 20}`,
          '#fff',
          2,
          'opacity=".25"',
        ),
      ),
      land.planks(760, '#d9a46c', '#b98350'),
      land.curtains('#2f9fa8', '#217c88'),
    ],
    'guitar 190 860 230, drum 400 880 130, saxophone 1430 860 210, trumpet 1230 880 130, violin 1400 560 130, musical-keyboard 1560 890 90, musical-notes 360 240 80',
  ),
  painting: scene(
    [
      sky('#fff6e6', '#fdeedd'),
      land.splashes(),
      land.planks(770, '#e3bd8c', '#c99e68'),
      box(0, 752, 1600, 20, '#fff'),
      line('M110 860l90 -480l90 480M200 380v440', '#a9744a', 14),
      box(70, 660, 260, 16, '#8a5a3b', 5),
    ],
    'framed-picture 200 660 240, artist-palette 1430 870 210, paintbrush 1240 880 120, crayon 430 885 90, pencil 1100 888 76, scissors 560 888 70, rainbow 1430 240 130',
  ),
  laboratory: scene(
    [
      sky('#dff5f3', '#eefafa'),
      land.wallTiles(530, 770, '#c8ebea'),
      shelf(40, 300, 300, '#7d94ab') + shelf(1260, 300, 300, '#7d94ab'),
      land.counter(770, '#46607a', '#7fb5cf'),
      line('M800 0v50', '#46607a', 5) + shape('M740 96a60 46 0 0 1 120 0Z', '#46607a'),
    ],
    'microscope 170 772 240, alembic 1430 772 210, test-tube 1250 772 110, petri-dish 370 775 90, dna 120 300 120, magnet 260 300 90, goggles 1340 310 100, light-bulb 1490 300 100',
  ),
  kitchen: scene(
    [
      sky('#fff3d1', '#fff9e8'),
      land.wallTiles(530, 770, '#ffe1b8'),
      land.windowPane(60, 120, 260, 280),
      shelf(1260, 220, 300) + shelf(1260, 420, 300),
      land.counter(770, '#a9744a', '#6cbfa8'),
    ],
    'pot-of-food 170 775 180, teapot 1450 772 160, bread 1270 775 110, tomato 340 772 70, broccoli 430 772 80, cheese-wedge 1340 420 90, cooking 1480 420 110, potted-plant 1340 220 110, red-apple 1480 220 66',
  ),
  library: scene(
    [
      sky('#e6efd9', '#f7f3df'),
      box(0, 600, 1600, 170, '#d9c7a0') + box(0, 592, 1600, 14, '#b99c6e'),
      land.planks(765, '#c08f5e', '#a3744a'),
      oval(800, 850, 430, 44, '#c9625a') + oval(800, 850, 380, 32, '#dd857a'),
      land.bookcase(10) + land.bookcase(1300),
      dot(800, 0, 60, '#ffd86b'),
    ],
    'books 200 880 140, open-book 420 885 100, globe-showing-europe-africa 1440 875 130, cat 1230 875 120, owl 150 76 76, mantelpiece-clock 1450 74 76, potted-plant 360 770 120',
  ),
}
