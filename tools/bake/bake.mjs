// Bakes the fonts and icons of the packages into the files that the game reads: node tools/bake/bake.mjs FOLDER
import fs from 'fs';
import zlib from 'zlib';
import {Readable} from 'stream';
import {SVGIcons2SVGFontStream} from 'svgicons2svgfont';
import svg2ttf from 'svg2ttf';

const out = process.argv[2];
fs.mkdirSync(out, {recursive: true});

// A woff file is the plain font with each table deflated: unpacked, it needs no time to open.
function unpack(woff) {
    const count = woff.readUInt16BE(12), search = 1 << Math.floor(Math.log2(count));
    const head = Buffer.alloc(12 + 16 * count), body = [];
    head.writeUInt32BE(woff.readUInt32BE(4), 0);
    [count, search * 16, Math.log2(search), (count - search) * 16].forEach((v, i) => head.writeUInt16BE(v, 4 + 2 * i));
    for (let i = 0, at = head.length; i < count; i++) {
        const entry = 44 + 20 * i, [from, packed, size, sum] = [4, 8, 12, 16].map(o => woff.readUInt32BE(entry + o));
        const data = woff.subarray(from, from + packed), table = packed < size ? zlib.inflateSync(data) : data;
        woff.copy(head, 12 + 16 * i, entry, entry + 4);
        [sum, at, size].forEach((v, k) => head.writeUInt32BE(v, 12 + 16 * i + 4 + 4 * k));
        body.push(table, Buffer.alloc(-size & 3));
        at += size + (-size & 3);
    }
    return Buffer.concat([head, ...body]);
}

for (const [family, weights] of [['alegreya-sans', [500, 700, 800]], ['grenze', [600, 700]]])
    for (const subset of Object.keys(JSON.parse(fs.readFileSync(`node_modules/@fontsource/${family}/unicode.json`))))
        for (const weight of weights)
            fs.writeFileSync(`${out}/${family}-${weight}-${subset}.ttf`,
                unpack(fs.readFileSync(`node_modules/@fontsource/${family}/files/${family}-${subset}-${weight}-normal.woff`)));

// Icons become glyphs of a font of their own, found by name. Strokes are laid as bars with square ends.
const bars = (width, ...lines) => lines.flatMap(points => points.slice(1).map((b, i) => {
    const a = points[i], length = Math.hypot(b[0] - a[0], b[1] - a[1]), h = width / 2;
    const [x, y] = [(b[0] - a[0]) / length * h, (b[1] - a[1]) / length * h];
    return `M${a[0] - x + y} ${a[1] - y - x}L${b[0] + x + y} ${b[1] + y - x}L${b[0] + x - y} ${b[1] + y + x}L${a[0] - x - y} ${a[1] - y + x}Z`;
})).join('');
const stroke = (...lines) => [24, 24, bars(3.2, ...lines)];
// Two branches that rise from below, a pair of leaves at each step.
function wreath() {
    let path = '';
    for (const side of [-1, 1])
        for (let step = 0; step < 9; ++step) {
            const turn = 0.3 + step * 0.27, x = 100 + side * 76 * Math.sin(turn), y = 100 + 84 * Math.cos(turn);
            for (const lean of [-0.55, 0.5]) {
                const way = Math.atan2(-Math.sin(turn), side * Math.cos(turn)) + lean * side;
                const at = (along, aside) => `${(x + along * Math.cos(way) - aside * Math.sin(way)).toFixed(1)} `
                    + (y + along * Math.sin(way) + aside * Math.cos(way)).toFixed(1);
                path += `M${at(0, 0)}Q${at(14, 12)} ${at(31, 0)}Q${at(14, -12)} ${at(0, 0)}Z`;
            }
        }
    return [200, 200, path];
}
// A ring of dashes: a place that nothing fills yet.
function dashes(count, share, outer, inner) {
    let path = '';
    for (let i = 0; i < count; ++i) {
        const [from, to] = [i - share / 2, i + share / 2].map(step => step * 2 * Math.PI / count);
        const at = (radius, angle) => `${(50 + radius * Math.sin(angle)).toFixed(2)} ${(50 - radius * Math.cos(angle)).toFixed(2)}`;
        path += `M${at(outer, from)}A${outer} ${outer} 0 0 1 ${at(outer, to)}L${at(inner, to)}A${inner} ${inner} 0 0 0 ${at(inner, from)}Z`;
    }
    return [100, 100, path];
}
// In a corner of the frame, from a drop between the two sides; the outlines all run the same way.
const spur = (right, low) => {
    const points = [[20, 7], [31.5, 5.4], [31.5, 4.6], [19, 4.6], [17.6, 10], [14.6, 14.6], [10, 17.6], [4.6, 19], [4.6, 31.5], [5.4, 31.5], [7, 20], [12.6, 18.6], [18.6, 18.6], [18.6, 12.6]]
        .map(([x, y]) => `${+(right ? 96 - x : x).toFixed(2)} ${+(low ? 96 - y : y).toFixed(2)}`);
    return `M${(right === low ? points : points.reverse()).join('L')}Z`;
};
const own = {
    flame: [20, 26, 'M10 0C11 5 17 9 17 16.5A7 8.2 0 0 1 3 16.5C3 12.5 5.5 11 6.4 7.2 7.8 8.2 8.4 9.2 8.6 10.4 10 7.6 10.4 4 10 0Z'],
    close: stroke([[4, 4], [20, 20]], [[20, 4], [4, 20]]),
    back: stroke([[15, 4], [7, 12], [15, 20]]),
    next: stroke([[9, 4], [17, 12], [9, 20]]),
    becomes: stroke([[3, 12], [19, 12]], [[13, 5], [20, 12], [13, 19]]),
    up: stroke([[4, 15], [12, 8], [20, 15]]),
    'double-up': stroke([[4, 18], [12, 11], [20, 18]], [[4, 11], [12, 4], [20, 11]]),
    down: stroke([[4, 9], [12, 16], [20, 9]]),
    tick: stroke([[4, 12.5], [10, 18.5], [20, 6]]),
    plus: stroke([[12, 4], [12, 20]], [[4, 12], [20, 12]]),
    minus: stroke([[4, 12], [20, 12]]),
    swap: stroke([[4, 8], [19, 8], [15, 4]], [[20, 16], [5, 16], [9, 20]]),
    star: [24, 24, 'M12 1.5l3 7 7.5.6-5.7 4.9 1.8 7.4L12 17.5l-6.6 3.9 1.8-7.4L1.5 9.1 9 8.500z'],
    sparkle: [24, 24, 'M12 0C12.7 8.4 15.6 11.3 24 12C15.6 12.7 12.7 15.6 12 24C11.3 15.6 8.4 12.7 0 12C8.4 11.3 11.3 8.4 12 0Z'],
    // as solid as the hats of the other classes
    'flanged-mace': [24, 24, 'M14.6 11.5L18.8 8.2L21.7 4.1L22.6 1.4L19.9 2.3L15.8 5.2L12.5 9.4ZM11.7 8.7L15.1 4.5L18.9 1.6L15.3 0.3L10.5 0.4L10.6 5ZM19 13.4L23.6 13.5L23.7 8.7L22.4 5.1L19.5 8.9L15.3 12.3ZM10.1 11.5L3.2 18.5L1.4 18.4L0.3 20.6L1.1 22.9L3.4 23.7L5.6 22.6L5.5 20.8L12.5 13.9L15.2 13.5L10.5 8.8Z'],
    // the level banner of a card: its end tells the rarity to those who can't tell the colours
    'banner-flat': [40, 54, 'M0 0H40V54H0Z'],
    'banner-point': [40, 54, 'M0 0H40V42.1L20 54L0 42.1Z'],
    'banner-notch': [40, 54, 'M0 0H40V54L20 42.1L0 54Z'],
    'banner-flames': [40, 54, 'M0 0H40V38.9L32.8 54L26.4 43.2L20 54L13.6 43.2L7.2 54L0 38.9Z'],
    // the two ends of a cloth that hangs down
    'flag-tails': [40, 14, 'M0 0H40V14L20 1L0 14Z'],
    wreath: wreath(),
    'dashed-ring': dashes(10, 0.58, 50, 44),
    // under a tooltip, towards what it explains
    beak: [44, 22, 'M0 0H44L22 22Z'],
    'beak-edge': [44, 24, bars(2, [[1, 0], [22, 21], [43, 0]])],
    // the brass line between two lantern panes: its corners step back around a bead, and a spur goes along each side
    frame: [96, 96, 'M15 0H81V1A14 14 0 0 0 95 15H96V81H95A14 14 0 0 0 81 95V96H15V95A14 14 0 0 0 1 81H0V15H1A14 14 0 0 0 15 1Z'
        + 'M16.97 2A16 16 0 0 1 2 16.97V79.03A16 16 0 0 1 16.97 94H79.03A16 16 0 0 1 94 79.03V16.97A16 16 0 0 1 79.03 2Z'
        + [[0, 0], [1, 0], [0, 1], [1, 1]].map(([x, y]) => spur(x, y)).join('')],
    bell: [24, 24, 'M12 1A2 2 0 0 1 14 3V3.6A6.7 6.7 0 0 1 18.7 10V14.4L21 17.6V19H3V17.6L5.3 14.4V10A6.7 6.7 0 0 1 10 3.6V3A2 2 0 0 1 12 1ZM9 20.5H15A3 3 0 0 1 9 20.5Z'],
    envelope: [24, 24, 'M2 5H22V7L12 13.5L2 7ZM2 9.4L12 15.9L22 9.4V19H2Z'],
    copy: [24, 24, 'M8 1H21V16H8ZM3 6H6V18H16V21H3Z'],
    bead: [8, 8, 'M4 .6L7.4 4L4 7.4L.6 4Z'],
};
const drawn = JSON.parse(fs.readFileSync('node_modules/@iconify-json/game-icons/icons.json')).icons;
const font = new SVGIcons2SVGFontStream({fontName: 'icons', fontHeight: 2048, normalize: true, descent: 0, log() {}});
const parts = [];
font.on('data', part => parts.push(part)).on('end', () =>
    fs.writeFileSync(`${out}/icons.ttf`, Buffer.from(svg2ttf(Buffer.concat(parts.map(Buffer.from)).toString(), {ts: 0}).buffer)));
const icons = Object.entries(drawn).filter(([name]) => !own[name]).map(([name, icon]) => [name, 512, 512, icon.body]);
[...icons, ...Object.entries(own).map(([name, [w, h, path]]) => [name, w, h, `<path d="${path}"/>`])].forEach(([name, w, h, body], i) => {
    const svg = Readable.from([`<svg xmlns="http://www.w3.org/2000/svg" width="${w}" height="${h}" viewBox="0 0 ${w} ${h}">${body}</svg>`]);
    svg.metadata = {name, unicode: [String.fromCodePoint(0xE000 + i)]};
    font.write(svg);
});
font.end();
