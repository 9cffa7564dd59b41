export const FIGURE_ACCENTS = ['#2a78d6', '#eb6834', '#1baf7a', '#eda100'] as const

export const REPORT_PAGE_STYLE = `
@page { size: A4; margin: 16mm 14mm 18mm }
:root { --ink: #16131D; --muted: #5E5868; --brand: #FF5A3C; --line: #E7E2DC; --well: #F3F0EB }
*, ::before { box-sizing: border-box; print-color-adjust: exact; -webkit-print-color-adjust: exact }
body { margin: 0; color: var(--ink); font: 10.5pt/1.4 "Report", system-ui, "Segoe UI", Arial, sans-serif }
header { display: flex; align-items: flex-end; justify-content: space-between; gap: 16px; padding-bottom: 12px; border-bottom: 3px solid var(--brand) }
h1 { margin: 0; font-size: 24pt; font-weight: 700; line-height: 1.1; letter-spacing: -0.01em; overflow-wrap: anywhere }
.sub { margin-top: 4px; color: var(--muted); font-size: 11pt }
.brand { font-size: 10pt; font-weight: 700; text-align: end }
.brand::before { content: ""; display: inline-block; width: 9px; height: 9px; margin-inline-end: 6px; border-radius: 50%; background: var(--brand) }
.made { color: var(--muted); font-size: 9pt; white-space: nowrap }
.kpis { display: grid; grid-template-columns: repeat(4, minmax(0, 1fr)); gap: 10px; margin: 18px 0 8px }
.kpi { padding: 12px 14px; border: 1px solid var(--line); border-top: 4px solid var(--accent); border-radius: 12px; background: linear-gradient(color-mix(in srgb, var(--accent) 7%, white), white 70%); break-inside: avoid }
.kpi > b { display: block; color: var(--muted); font-size: 9pt; font-weight: 500 }
.kpi > strong { display: block; margin: 4px 0 2px; font-size: 20pt; font-weight: 700; line-height: 1.1; font-variant-numeric: tabular-nums }
.kpi > span { display: block; color: var(--muted); font-size: 8.5pt }
.kpi em { font-style: normal; font-weight: 650 }
.na { color: #8F889A }
.up { color: #1C6B37 }
.down { color: #B42323 }
.flat { color: var(--muted) }
h2 { display: flex; align-items: center; gap: 8px; margin: 22px 0 8px; font-size: 13pt; font-weight: 700; break-after: avoid }
h2::before { content: ""; width: 4px; height: 14px; border-radius: 2px; background: var(--brand) }
.charts { display: grid; grid-template-columns: repeat(2, minmax(0, 1fr)); gap: 4px 22px }
.chart { break-inside: avoid }
.chart h2 { margin: 16px 0 10px; font-size: 11.5pt }
.wide { grid-column: 1 / -1 }
.bar { display: grid; grid-template-columns: 30% 1fr 3.6em; align-items: center; gap: 8px; margin-bottom: 7px; font-size: 9pt }
.wide .bar { grid-template-columns: 38% 1fr 3.6em }
.l { line-height: 1.25; overflow-wrap: anywhere }
.t { height: 12px; border-radius: 3px; background: var(--well) }
.t i { display: block; min-width: 2px; height: 100%; border-start-end-radius: 4px; border-end-end-radius: 4px }
.v { font-weight: 600; font-variant-numeric: tabular-nums; text-align: end; white-space: nowrap }
.key { display: flex; flex-wrap: wrap; gap: 4px 14px; margin-top: 6px; color: var(--muted); font-size: 8.5pt }
.key > span { display: flex; align-items: center; gap: 5px }
.key i { width: 9px; height: 9px; border-radius: 2px }
table { width: 100%; border-collapse: collapse; font-variant-numeric: tabular-nums }
thead { display: table-header-group }
tr { break-inside: avoid }
th { padding: 6px 8px; border-bottom: 1px solid #D9D6D0; background: var(--well); color: var(--muted); font-size: 8.5pt; font-weight: 600; text-align: start }
th:first-child { border-start-start-radius: 6px }
th:last-child { border-start-end-radius: 6px }
td { padding: 6px 8px; border-bottom: 1px solid var(--line); font-size: 9.5pt; vertical-align: top }
tr:nth-child(even) td { background: #FBFAF8 }
.n { text-align: end; white-space: nowrap }
.d { white-space: nowrap }
td.first { font-weight: 550; overflow-wrap: anywhere }
.empty { margin: 0; color: var(--muted) }
footer { margin-top: 22px; padding-top: 10px; border-top: 1px solid var(--line); color: var(--muted); font-size: 8.5pt }
`
