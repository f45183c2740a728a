import {repeat, round} from './drawing.ts'
import {townScenes} from './townScenes.ts'

/** Pictures of the sample groups, as SVG: a hero image (`scene`) and an icon each. */

const runner = (x: number, y: number, colour: string) =>
  `<g transform="translate(${x} ${y})" fill="none" stroke="#26374f" stroke-width="13" ${round}><path d="M4-54L-22-30L-40-36M4-54L30-40L46-54" stroke="${colour}" stroke-width="11"/><path d="M-4 0L24 22L14 58M-4 0L-22 30L-54 32"/><path d="M6-58L-4 0" stroke="${colour}" stroke-width="24"/><circle cx="14" cy="-92" r="9" fill="#26374f"/></g>`

const harbour = {
  icon: '<rect width="120" height="120" fill="#f58f6c"/><circle cx="60" cy="66" r="30" fill="#ffd98a"/><path d="M0 72q15-9 30 0t30 0t30 0t30 0V120H0Z" fill="#1f5f7a"/><path d="M0 92q15-9 30 0t30 0t30 0t30 0V120H0Z" fill="#174a63"/><path d="M54 30h12l5 52H49Z" fill="#fff"/><path d="M52 48h16l1 11H51Z" fill="#d9483b"/><path d="M50 30h20v-6L60 16L50 24Z" fill="#26374f"/>',
  scene: `<defs><linearGradient id="sky" x2="0" y2="1"><stop stop-color="#6d7fc4"/><stop offset=".35" stop-color="#f29a86"/><stop offset=".6" stop-color="#ffd9a0"/></linearGradient><linearGradient id="sea" x2="0" y2="1"><stop stop-color="#f2b78e"/><stop offset=".25" stop-color="#4f93a8"/><stop offset="1" stop-color="#1f5f7a"/></linearGradient></defs><rect width="800" height="800" fill="url(#sky)"/><circle cx="330" cy="404" r="84" fill="#fff1c2"/><path d="M0 420Q120 350 230 404T470 396T800 372V470H0Z" fill="#8a6d96" opacity=".75"/><path d="M500 440Q620 372 800 392V470H500Z" fill="#5d5a86"/><rect y="440" width="800" height="360" fill="url(#sea)"/><g stroke="#ffe9bd" stroke-width="8" ${round} opacity=".8"><path d="M262 470h136M284 496h92M246 524h60M330 524h88M300 552h64"/></g><path d="M634 214h52l18 212h-88Z" fill="#fffaf2"/><path d="M629 274h62l4 44h-70ZM622 360h76l4 44h-84Z" fill="#d9483b"/><path d="M626 214v-38l34-30l34 30v38Z" fill="#26374f"/><path d="M644 182h32v26h-32Z" fill="#ffe38a"/><path d="M0 640H800V684H0Z" fill="#8d5f47"/><path d="M0 640H800V652H0Z" fill="#b98262"/>${repeat(9, index => `<path d="M${40 + index * 92} 684h22v116h-22Z" fill="#6b4636"/>`)}${runner(230, 580, '#ffd34d')}${runner(388, 580, '#ff7a59')}${runner(546, 580, '#8be0c8')}`,
}

const leaf = (x: number, y: number, size: number, colour: string) =>
  `<g transform="translate(${x} ${y}) scale(${size})"><path d="M0 0V-34" fill="none" stroke="#2f6b3c" stroke-width="5" ${round}/><path d="M0-14C-26-14-34-30-34-42C-14-42 0-34 0-14Z" fill="${colour}"/><path d="M0-24C22-24 30-40 30-54C12-54 0-44 0-24Z" fill="#5fb35c"/></g>`

const sunflower = (x: number, y: number) =>
  `<path d="M${x} ${y}v110" stroke="#2f6b3c" stroke-width="10"/><g transform="translate(${x} ${y})">${repeat(12, index => `<ellipse cx="0" cy="-34" rx="11" ry="22" fill="#ffc53d" transform="rotate(${index * 30})"/>`)}<circle r="22" fill="#7a4a2a"/></g>`

const garden = {
  icon: '<rect width="120" height="120" fill="#dff0c8"/><path d="M0 88q60-18 120 0V120H0Z" fill="#7a4f35"/><path d="M60 90V48" fill="none" stroke="#2f6b3c" stroke-width="7" stroke-linecap="round"/><path d="M60 70C30 70 20 50 20 36C44 36 60 46 60 70Z" fill="#3f9150"/><path d="M60 56C86 56 98 38 98 22C74 22 60 34 60 56Z" fill="#6cbf63"/>',
  scene: `<defs><linearGradient id="sky" x2="0" y2="1"><stop stop-color="#a9dcee"/><stop offset="1" stop-color="#f3f9e4"/></linearGradient></defs><rect width="800" height="800" fill="url(#sky)"/><g fill="#fff" opacity=".9"><ellipse cx="170" cy="170" rx="82" ry="28"/><ellipse cx="214" cy="148" rx="50" ry="32"/><ellipse cx="640" cy="110" rx="70" ry="22"/></g><path d="M0 400Q190 318 400 380T800 350V800H0Z" fill="#9fcf83"/><path d="M0 470Q260 400 520 452T800 440V800H0Z" fill="#7bb968"/><path d="M330 470V312L470 214L610 312V470Z" fill="#eefafa" opacity=".85"/><g fill="none" stroke="#4d8a86" stroke-width="9" ${round}><path d="M330 470V312L470 214L610 312V470ZM330 312H610M400 262V470M470 214V470M540 262V470M330 390H610"/></g>${sunflower(110, 400)}${sunflower(196, 366)}${sunflower(706, 392)}<path d="M0 520H800V800H0Z" fill="#b98a5e"/>${repeat(3, row => `<path d="M0 ${546 + row * 88}H800v54H0Z" fill="${row % 2 ? '#6a452f' : '#7a5138'}"/>${repeat(10, index => leaf(44 + index * 80 + (row % 2) * 30, 556 + row * 88, 0.85 + row * 0.15, row === 1 ? '#a4cf4e' : '#3f9150'))}`)}`,
}

const bubble = (x: number, y: number, colour: string, text: string, isLeft: boolean) =>
  `<g transform="translate(${x} ${y})"><rect x="-120" y="-100" width="240" height="190" rx="56" fill="${colour}"/><path d="M${isLeft ? '-70 80L-92 138L-10 86' : '70 80L92 138L10 86'}Z" fill="${colour}"/><text y="44" fill="#fff" font-family="sans-serif" font-size="136" font-weight="700" text-anchor="middle">${text}</text></g>`

const cup = (x: number, colour: string) =>
  `<g transform="translate(${x} 610)"><path d="M52 10h22a22 22 0 0 1 0 44H48" fill="none" stroke="${colour}" stroke-width="12"/><path d="M-58-6H58L46 74Q44 84 34 84H-34Q-44 84-46 74Z" fill="${colour}"/><g fill="none" stroke="#fff" stroke-width="8" ${round} opacity=".8"><path d="M-18-30q-12-16 0-32t0-32M18-30q-12-16 0-32t0-32"/></g></g>`

const exchange = {
  icon: '<rect width="120" height="120" fill="#fbe3d3"/><rect x="14" y="20" width="62" height="50" rx="16" fill="#d64f5c"/><path d="M26 64L20 82L44 68Z" fill="#d64f5c"/><rect x="46" y="48" width="62" height="50" rx="16" fill="#3a6ea8"/><path d="M96 92L102 110L78 96Z" fill="#3a6ea8"/><text x="42" y="57" fill="#fff" font-family="sans-serif" font-size="32" font-weight="700" text-anchor="middle">あ</text><text x="78" y="85" fill="#fff" font-family="sans-serif" font-size="34" font-weight="700" text-anchor="middle">A</text>',
  scene: `<rect width="800" height="800" fill="#fbe3d3"/><rect y="0" width="800" height="330" fill="#f6d3bd"/>${repeat(26, index => `<rect x="${14 + index * 30}" y="${26 + ((index * 37) % 34)}" width="${20 + ((index * 7) % 8)}" height="${122 - ((index * 37) % 34)}" rx="3" fill="${['#c8553d', '#588b8b', '#e9a03b', '#3a6ea8', '#8c5e8a'][(index * 3) % 5]}" opacity=".55"/>`)}<rect y="148" width="800" height="16" fill="#a9714b" opacity=".7"/>${bubble(270, 316, '#d64f5c', 'あ', true)}${bubble(540, 380, '#3a6ea8', 'A', false)}<path d="M0 690H800V800H0Z" fill="#a9714b"/><path d="M0 690H800V708H0Z" fill="#c98f66"/>${cup(240, '#2f7f79')}${cup(540, '#e9a03b')}`,
}

const pot = (x: number, y: number, size: number, colour: string, shape: string) =>
  `<path transform="translate(${x} ${y}) scale(${size})" d="${shape}" fill="${colour}"/>`
const vase = 'M-22-120H22L16-96C60-70 56-16 30 0H-30C-56-16-60-70-16-96Z'
const bowl = 'M-56-56H56C54-20 34 0 22 0H-22C-34 0-54-20-56-56Z'
const jug = 'M-26-100H26V-84C44-64 44-20 30 0H-30C-44-20-44-64-26-84Z'

const pottery = {
  icon: '<rect width="120" height="120" fill="#33566b"/><path d="M44 22h32l-5 15c32 16 29 50 10 59H39c-19-9-22-43 10-59Z" fill="#e0906a"/><path d="M30 62q30 12 60 0" fill="none" stroke="#fbe9d7" stroke-width="6"/><rect x="24" y="96" width="72" height="8" rx="4" fill="#fbe9d7"/>',
  scene: `<rect width="800" height="800" fill="#e9ddcf"/><rect width="800" height="800" fill="#33566b" opacity=".12"/><g fill="#9c6b4a"><rect x="50" y="230" width="700" height="18"/><rect x="50" y="404" width="700" height="18"/></g>${pot(130, 230, 0.95, '#33566b', vase)}${pot(262, 230, 1, '#e0906a', bowl)}${pot(400, 230, 1.05, '#f5f0e6', jug)}${pot(536, 230, 0.9, '#7da08b', vase)}${pot(672, 230, 1, '#d9a441', bowl)}${pot(140, 404, 1, '#d9a441', jug)}${pot(270, 404, 1, '#7da08b', bowl)}${pot(530, 404, 0.9, '#33566b', bowl)}${pot(664, 404, 0.9, '#b5523b', vase)}<path d="M0 700H800V800H0Z" fill="#c9b49d"/><path d="M300 650h200l34 130H266Z" fill="#55606b"/><ellipse cx="400" cy="648" rx="190" ry="34" fill="#39434d"/><ellipse cx="400" cy="638" rx="190" ry="34" fill="#7b8791"/>${pot(400, 644, 2.1, '#c97b57', vase)}<g fill="none" stroke="#a85f3f" stroke-width="7" ${round} opacity=".7"><path d="M300 520q100 26 200 0M296 560q104 28 208 0M314 600q86 22 172 0"/></g>`,
}

const hold = (x: number, y: number, colour: string) =>
  `<path transform="translate(${x} ${y})" d="M-26 8C-30-16-8-26 12-20S32 14 10 20S-22 26-26 8Z" fill="${colour}"/>`

const climber = (x: number, y: number, colour: string) =>
  `<g transform="translate(${x} ${y})" fill="none" stroke="#3b2a4a" stroke-width="17" ${round}><path d="M-8 50L-48 78L-40 130M10 50L46 92L78 104"/><path d="M-10-40L-52-78L-46-128M12-40L56-60L86-108" stroke="#e8b08c" stroke-width="15"/><path d="M0-30V44" stroke="${colour}" stroke-width="46"/><circle cx="4" cy="-84" r="14" fill="#3b2a4a" stroke-width="14"/></g>`

const climbing = {
  icon: '<rect width="120" height="120" fill="#4b3a73"/><path d="M0 120L44 34L66 72L84 46L120 120Z" fill="#f4efe6"/><path d="M44 34L30 62L42 58L50 68L58 58Z" fill="#ff8f5a"/>',
  scene: `<rect width="800" height="800" fill="#efe6da"/><path d="M0 0H330L250 300L360 560L280 800H0Z" fill="#d9cbe8"/><path d="M800 0H520L610 260L500 520L590 800H800Z" fill="#c4d9d4"/>${repeat(34, index => hold(60 + ((index * 173) % 690), 50 + ((index * 251) % 710), ['#ff8f5a', '#4b3a73', '#2f9c95', '#ffc53d'][index % 4] ?? ''))}<path d="M268 0V330M560 0V480" stroke="#3b2a4a" stroke-width="5"/>${climber(268, 400, '#ff8f5a')}${climber(560, 560, '#2f9c95')}`,
}

const singer = (x: number, y: number, colour: string, hair: string) =>
  `<g transform="translate(${x} ${y})"><path d="M-70 230C-74 90-44 62 0 62S74 90 70 230Z" fill="${colour}"/><circle r="48" fill="#f0c3a0"/><path d="M-50 4C-56-62 56-62 50 4C36-26-36-26-50 4Z" fill="${hair}"/><ellipse cy="20" rx="11" ry="15" fill="#7a2d3a"/><path d="M-52 132L0 146L52 132V200L0 214L-52 200Z" fill="#fffaf0" stroke="#c9b891" stroke-width="5"/></g>`

const choir = {
  icon: '<rect width="120" height="120" fill="#8f2f45"/><path d="M46 86V34L88 24V76" fill="none" stroke="#ffe9c9" stroke-width="8"/><ellipse cx="36" cy="88" rx="14" ry="10" fill="#ffe9c9"/><ellipse cx="78" cy="78" rx="14" ry="10" fill="#ffe9c9"/>',
  scene: `<rect width="800" height="800" fill="#f3dcc0"/>${repeat(3, index => `<path d="M${70 + index * 240} 360V170a90 90 0 0 1 180 0V360Z" fill="${['#7fb0c9', '#e8b45a', '#7fb0c9'][index]}"/><path d="M${160 + index * 240} 80V360M${70 + index * 240} 230h180" stroke="#f3dcc0" stroke-width="9"/>`)}${repeat(5, index => singer(80 + index * 160, 410, ['#8f2f45', '#a4475b'][index % 2] ?? '', ['#3b2a2a', '#c98b4a', '#8a8a8a', '#1f1f28', '#7a4a2a'][index] ?? ''))}${repeat(4, index => singer(160 + index * 160, 580, ['#5f1f35', '#8f2f45'][index % 2] ?? '', ['#c98b4a', '#1f1f28', '#7a4a2a', '#d9d2c8'][index] ?? ''))}`,
}

const tea = {
  icon: '<rect width="120" height="120" fill="#dfe8d0"/><path d="M26 50H94C94 82 80 98 60 98S26 82 26 50Z" fill="#3f5a49"/><ellipse cx="60" cy="50" rx="34" ry="9" fill="#8fb65a"/><path d="M50 34q-7-9 0-18M68 34q-7-9 0-18" fill="none" stroke="#3f5a49" stroke-width="5" stroke-linecap="round"/>',
  scene: `<rect width="800" height="800" fill="#ece3cd"/><g fill="#f8f4e6" stroke="#a98a62" stroke-width="9">${repeat(4, column => repeat(3, row => `<rect x="${40 + column * 180}" y="${40 + row * 130}" width="180" height="130"/>`))}</g><circle cx="560" cy="190" r="70" fill="#e2674f" opacity=".55"/><path d="M0 520H800V800H0Z" fill="#b6bd7f"/><path d="M0 520H800V536H0ZM392 536h16V800h-16Z" fill="#59663f"/><path d="M250 470H550C550 620 490 690 400 690S250 620 250 470Z" fill="#3f5a49"/><ellipse cx="400" cy="470" rx="150" ry="38" fill="#8fb65a"/><ellipse cx="400" cy="470" rx="150" ry="38" fill="none" stroke="#2d4236" stroke-width="10"/><g fill="none" stroke="#fff" stroke-width="12" opacity=".8" ${round}><path d="M360 400q-26-32 0-64t0-64M440 400q-26-32 0-64t0-64"/></g><path d="M620 640h84v72h-84Z" fill="#c9a46a"/><path d="M662 640V560" stroke="#a98a62" stroke-width="12"/>`,
}

export const motifs = {choir, climbing, exchange, garden, harbour, pottery, tea, ...townScenes}
export type Motif = keyof typeof motifs

const svg = (size: number, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${size} ${size}">${content}</svg>`

export const drawGroupIcon = (motif: Motif) => svg(120, motifs[motif].icon)
export const drawGroupScene = (motif: Motif) => svg(800, motifs[motif].scene)
