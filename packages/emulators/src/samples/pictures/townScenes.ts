import {repeat, round} from './drawing.ts'

/** Pictures of the groups in `groupsToDiscover.ts`. */

const sky = (...colours: string[]) =>
  `<defs><linearGradient id="sky" x2="0" y2="1">${colours.map((colour, index) => `<stop offset="${index / (colours.length - 1)}" stop-color="${colour}"/>`).join('')}</linearGradient></defs><rect width="800" height="800" fill="url(#sky)"/>`

const kayak = (x: number, y: number, size: number, hull: string, jacket: string) =>
  `<g transform="translate(${x} ${y}) scale(${size})"><path d="M-150 0Q0 66 150 0Q0 20-150 0Z" fill="${hull}"/><path d="M-24 10L-16-52Q0-66 16-52L24 10Z" fill="${jacket}"/><circle cy="-82" r="20" fill="#5b3a2e"/><path d="M-92-66L92 8" stroke="#fff6e5" stroke-width="9" ${round}/><ellipse cx="-100" cy="-70" rx="24" ry="11" fill="#ffcf4d" transform="rotate(22 -100 -70)"/><ellipse cx="100" cy="12" rx="24" ry="11" fill="#ffcf4d" transform="rotate(22 100 12)"/></g>`

const paddlers = {
  icon: '<rect width="120" height="120" fill="#41508c"/><circle cx="60" cy="52" r="26" fill="#ffb37a"/><path d="M0 66H120V120H0Z" fill="#2b3766"/><path d="M12 72Q60 108 108 72Q60 84 12 72Z" fill="#ff6f5e"/><path d="M28 40L92 92" stroke="#fff" stroke-width="6" stroke-linecap="round"/>',
  scene: `${sky('#3b3f7f', '#a4588c', '#ff9c76')}<circle cx="420" cy="430" r="96" fill="#ffe0a3"/><path d="M0 420L90 350L180 420L300 330L420 430H0Z" fill="#5a3f73" opacity=".8"/><rect y="430" width="800" height="370" fill="#3a4a86"/><g stroke="#ffcf9e" stroke-width="10" ${round} opacity=".75"><path d="M340 466h170M370 500h120M320 540h70M440 540h90M380 580h80"/></g>${kayak(250, 610, 1.05, '#ff6f5e', '#7be0cf')}${kayak(590, 690, 1.2, '#ffcf4d', '#ff8fa3')}`,
}

const book = (x: number, y: number, width: number, colour: string) =>
  `<g transform="translate(${x} ${y})"><rect width="${width}" height="62" rx="10" fill="${colour}"/><path d="M${width - 22} 10H30q-10 21 0 42h${width - 52}Z" fill="#fff7e8"/><path d="M40 31h${width - 70}" stroke="#e3d3b8" stroke-width="5"/></g>`

const books = {
  icon: '<rect width="120" height="120" fill="#f3d9b1"/><path d="M60 38Q36 22 14 32V92Q36 82 60 98Q84 82 106 92V32Q84 22 60 38Z" fill="#fff"/><path d="M60 38V98" stroke="#b5523b" stroke-width="6"/><path d="M26 48q14-4 24 4M26 62q14-4 24 4M70 52q10-8 24-4M70 66q10-8 24-4" fill="none" stroke="#cbb08a" stroke-width="5" stroke-linecap="round"/>',
  scene: `<rect width="800" height="800" fill="#3f5f5a"/><rect x="120" y="70" width="560" height="330" rx="20" fill="#cfe6dd"/><path d="M400 70v330M120 235h560" stroke="#2e4844" stroke-width="16"/><circle cx="560" cy="150" r="42" fill="#fff1b8"/><path d="M0 610H800V800H0Z" fill="#a4673f"/><path d="M0 610H800V630H0Z" fill="#c4854f"/>${book(150, 548, 330, '#d9573f')}${book(182, 486, 290, '#f0b13c')}${book(140, 424, 320, '#3a7ca5')}${book(196, 362, 240, '#7a4f86')}<g transform="translate(590 520)"><path d="M64 6h22a24 24 0 0 1 0 50H58" fill="none" stroke="#fff" stroke-width="13"/><path d="M-70-12H70L56 90H-56Z" fill="#fff"/><g fill="none" stroke="#fff" stroke-width="9" ${round} opacity=".7"><path d="M-22-40q-14-18 0-36t0-36M22-40q-14-18 0-36t0-36"/></g></g>`,
}

const meeple = (x: number, y: number, colour: string) =>
  `<path transform="translate(${x} ${y})" d="M0-104a28 28 0 0 1 22 46C44-54 66-44 66-28C66-14 46-14 34-14L58 50H16L0 20L-16 50H-58L-34-14C-46-14-66-14-66-28C-66-44-44-54-22-58A28 28 0 0 1 0-104Z" fill="${colour}"/>`

const die = (x: number, y: number, turn: number) =>
  `<g transform="translate(${x} ${y}) rotate(${turn})"><rect x="-62" y="-62" width="124" height="124" rx="26" fill="#fffaf0"/><g fill="#2f3452"><circle cx="-30" cy="-30" r="12"/><circle cx="30" cy="30" r="12"/><circle r="12"/><circle cx="30" cy="-30" r="12"/><circle cx="-30" cy="30" r="12"/></g></g>`

const games = {
  icon: '<rect width="120" height="120" fill="#2f6d5b"/><rect x="26" y="26" width="68" height="68" rx="16" fill="#fffaf0" transform="rotate(-12 60 60)"/><g fill="#d9483b"><circle cx="42" cy="48" r="7"/><circle cx="60" cy="60" r="7"/><circle cx="78" cy="72" r="7"/></g>',
  scene: `<rect width="800" height="800" fill="#2f6d5b"/><g transform="rotate(-8 400 400)"><rect x="90" y="110" width="620" height="600" rx="30" fill="#f2dfb8"/>${repeat(25, index => `<rect x="${120 + (index % 5) * 114}" y="${136 + Math.floor(index / 5) * 110}" width="104" height="100" rx="12" fill="${['#e9b44c', '#7fb7a3', '#e0765a', '#88a8d0', '#f7ecd3'][(index * 7 + Math.floor(index / 5)) % 5]}"/>`)}</g>${meeple(270, 360, '#c8322b')}${meeple(470, 270, '#274f8f')}${meeple(560, 520, '#f5c02e')}${die(250, 600, 14)}${die(400, 520, -18)}`,
}

const sketchers = {
  icon: '<rect width="120" height="120" fill="#bfe3ea"/><path d="M26 22H94V98H26Z" fill="#fff"/><path d="M52 84L56 46H66L70 84Z" fill="none" stroke="#33566b" stroke-width="5" stroke-linejoin="round"/><path d="M54 46L61 34L68 46" fill="none" stroke="#33566b" stroke-width="5" stroke-linejoin="round"/><path d="M104 40L76 92L70 104L82 97L110 45Z" fill="#f0a63a"/>',
  scene: `${sky('#8fd0e2', '#e9f6ee')}<path d="M0 520Q200 470 420 520T800 500V800H0Z" fill="#6fb07c"/><path d="M0 590Q260 540 520 590T800 580V800H0Z" fill="#528f63"/><g stroke="#8a5a3a" stroke-width="22" ${round}><path d="M270 520L190 780M530 520L610 780M400 540V770"/></g><rect x="170" y="130" width="460" height="430" rx="10" fill="#fffdf6"/><rect x="150" y="548" width="500" height="30" rx="10" fill="#8a5a3a"/><g fill="none" stroke="#39536b" stroke-width="11" ${round}><path d="M360 470L378 270H432L450 470M374 316H436M368 380H442M372 270V236L405 206L438 236V270"/><path d="M210 476q48-24 96 0t96 0t96 0t96 0"/><path d="M510 230q16-16 30 0q16-16 30 0M240 270q14-14 26 0q14-14 26 0"/></g><path d="M378 316H434L438 380H370Z" fill="#e8644c" opacity=".85"/><path d="M210 490q48-24 96 0t96 0t96 0t96 0V540H210Z" fill="#7cc3d8" opacity=".8"/>`,
}

const cherryTree = (x: number, y: number, size: number) =>
  `<g transform="translate(${x} ${y}) scale(${size})"><path d="M-12 0L-6-150L-60-210M-6-150L50-220M-6-110L34-150" fill="none" stroke="#6b4436" stroke-width="24" ${round}/><g fill="#f7a8be"><circle cx="-70" cy="-220" r="66"/><circle cx="60" cy="-230" r="72"/><circle cx="-4" cy="-280" r="76"/></g><g fill="#fcd0dc"><circle cx="-84" cy="-244" r="34"/><circle cx="40" cy="-262" r="40"/><circle cx="-20" cy="-310" r="32"/></g></g>`

const cherryPath = {
  icon: `<rect width="120" height="120" fill="#fde6ec"/>${repeat(5, index => `<ellipse cx="60" cy="34" rx="15" ry="23" fill="#f28aa8" transform="rotate(${index * 72} 60 60)"/>`)}<circle cx="60" cy="60" r="10" fill="#ffd76a"/>`,
  scene: `${sky('#bfe4f5', '#fdf1f3')}<path d="M0 470H800V800H0Z" fill="#94c973"/><path d="M340 470H460L720 800H80Z" fill="#f0dcc0"/><path d="M396 490h10l8 60h-26ZM386 590h30l12 80h-54ZM366 710h70l14 90h-98Z" fill="#fff" opacity=".8"/>${cherryTree(270, 500, 0.62)}${cherryTree(540, 500, 0.62)}${cherryTree(110, 640, 1.15)}${cherryTree(700, 640, 1.15)}${repeat(16, index => `<ellipse cx="${(index * 191) % 800}" cy="${520 + ((index * 83) % 260)}" rx="11" ry="6" fill="#f7a8be"/>`)}`,
}

const moonBridge = {
  icon: '<rect width="120" height="120" fill="#23305c"/><circle cx="74" cy="40" r="22" fill="#ffe9a8"/><path d="M8 92Q60 40 112 92" fill="none" stroke="#e0533f" stroke-width="10"/><path d="M34 74V92M60 66V92M86 74V92" stroke="#e0533f" stroke-width="6"/><path d="M0 92H120V120H0Z" fill="#3a4d88"/>',
  scene: `${sky('#141d42', '#2f3f7a', '#54619f')}${repeat(18, index => `<circle cx="${(index * 137 + 40) % 800}" cy="${(index * 71 + 30) % 330}" r="${2 + (index % 3)}" fill="#fff"/>`)}<circle cx="520" cy="210" r="98" fill="#ffedb5"/><path d="M0 420Q160 330 330 410T800 380V560H0Z" fill="#1c2750"/><path d="M0 540H800V800H0Z" fill="#2b3b74"/><path d="M456 560h130M430 600h180M470 640h100M440 680h160M490 720h70" stroke="#ffedb5" stroke-width="12" ${round} opacity=".6"/><path d="M40 570Q400 260 760 570" fill="none" stroke="#d9483b" stroke-width="40"/><path d="M40 500Q400 190 760 500" fill="none" stroke="#d9483b" stroke-width="16"/><g stroke="#d9483b" stroke-width="14">${repeat(9, index => `<path d="M${80 + index * 80} ${[530, 466, 416, 386, 376, 386, 416, 466, 530][index]}v-${66}"/>`)}</g>`,
}

const kitchen = {
  icon: '<rect width="120" height="120" fill="#f6b93b"/><path d="M16 58H104Q100 100 60 102Q20 100 16 58Z" fill="#b5342a"/><ellipse cx="60" cy="58" rx="44" ry="12" fill="#ffe9bd"/><path d="M46 26q-8-9 0-18M64 28q-8-9 0-18" transform="translate(4 14)" fill="none" stroke="#fff" stroke-width="6" stroke-linecap="round"/>',
  scene: `<rect width="800" height="800" fill="#f3c15b"/><path d="M0 560H800V800H0Z" fill="#8b5336"/><path d="M0 560H800V582H0Z" fill="#b3734b"/><g fill="none" stroke="#fff" stroke-width="18" ${round} opacity=".75"><path d="M300 250q-34-40 0-80t0-80M400 230q-34-40 0-80t0-80M500 250q-34-40 0-80t0-80"/></g><path d="M110 380H690Q680 660 400 672Q120 660 110 380Z" fill="#b5342a"/><path d="M150 470Q400 560 650 470" fill="none" stroke="#f7d9a8" stroke-width="14"/><ellipse cx="400" cy="380" rx="290" ry="84" fill="#8f2720"/><ellipse cx="400" cy="380" rx="262" ry="68" fill="#f0b765"/><g fill="none" stroke="#fff0c9" stroke-width="13" ${round}><path d="M190 384q60-40 120 0t120 0t120 0M220 410q50-34 100 0t100 0t100 0"/></g><ellipse cx="300" cy="356" rx="62" ry="34" fill="#fffaf0"/><circle cx="300" cy="354" r="21" fill="#f39a2d"/><g transform="translate(500 350)"><ellipse rx="56" ry="32" fill="#fffaf0"/><path d="M-20 0q20-22 36 0q-18 16-30 0" fill="none" stroke="#ef6f8d" stroke-width="9" ${round}/></g><path d="M400 330l26 46M424 322l18 50" stroke="#3f8a4f" stroke-width="18" ${round}/><path d="M560 120L430 360M610 136L462 366" stroke="#6b3f28" stroke-width="17" ${round}/>`,
}

const leafLight = {
  icon: '<rect width="120" height="120" fill="#3f8a5a"/><circle cx="34" cy="30" r="22" fill="#8fd07a"/><circle cx="90" cy="26" r="26" fill="#6cbf63"/><path d="M60 60Q38 46 16 56V98Q38 88 60 102Q82 88 104 98V56Q82 46 60 60Z" fill="#fffbea"/><path d="M60 60V102" stroke="#3f8a5a" stroke-width="5"/>',
  scene: `${sky('#2d6b49', '#8cc57a')}<g fill="#fff6c4" opacity=".35"><path d="M250 0H340L210 800H30ZM420 0H520L470 800H310ZM610 0H680L760 800H600Z"/></g>${repeat(20, index => `<circle cx="${(index * 173) % 840}" cy="${(index * 59) % 230}" r="${54 + ((index * 31) % 44)}" fill="${['#3f8a5a', '#6cbf63', '#2f7a4b', '#a3d977'][index % 4]}" opacity=".9"/>`)}<path d="M0 640H800V800H0Z" fill="#7a5138"/><path d="M0 640H800V662H0Z" fill="#a06d4b"/><path d="M400 430Q270 360 120 410V650Q270 606 400 672Q530 606 680 650V410Q530 360 400 430Z" fill="#fffbea"/><path d="M400 430V672" stroke="#d9c99a" stroke-width="9"/><g fill="none" stroke="#cdbd92" stroke-width="9" ${round}><path d="M170 456q90-22 180 18M170 500q90-22 180 18M170 544q90-22 180 18M450 474q90-40 180-18M450 518q90-40 180-18M450 562q90-40 180-18"/></g>`,
}

const plate = (x: number, y: number, food: string) =>
  `<g transform="translate(${x} ${y})"><circle r="104" fill="#fffaf0"/><circle r="76" fill="none" stroke="#e5d8c3" stroke-width="7"/>${food}</g>`

const supper = {
  icon: '<rect width="120" height="120" fill="#7c2f3f"/><circle cx="60" cy="60" r="34" fill="#fffaf0"/><circle cx="60" cy="60" r="21" fill="none" stroke="#e0b66a" stroke-width="5"/><path d="M14 30v60M106 30v60" stroke="#fffaf0" stroke-width="7" stroke-linecap="round"/>',
  scene: `<rect width="800" height="800" fill="#7c2f3f"/>${repeat(8, index => `<path d="M${index * 100} 0h50v800h-50Z" fill="#8d3a4a"/>`)}${plate(220, 230, '<path d="M-44 20Q0-70 44 20Z" fill="#ee8f57"/><circle cx="30" cy="36" r="15" fill="#6cbf63"/>')}${plate(580, 230, '<circle r="46" fill="#f3c94f"/><path d="M-30 0h60M0-30v60" stroke="#d9573f" stroke-width="12"/>')}${plate(220, 570, '<path d="M-50 0q50-60 100 0q-50 40-100 0Z" fill="#78a8c0"/><circle cx="26" cy="-4" r="6" fill="#22384a"/>')}${plate(580, 570, '<circle cx="-20" cy="10" r="28" fill="#6cbf63"/><circle cx="24" cy="-12" r="28" fill="#d9483b"/>')}<circle cx="400" cy="400" r="66" fill="#ffb84d" opacity=".4"/><circle cx="400" cy="400" r="38" fill="#ffe9a8"/>`,
}

export const townScenes = {
  books,
  cherryPath,
  games,
  kitchen,
  leafLight,
  moonBridge,
  paddlers,
  sketchers,
  supper,
}
