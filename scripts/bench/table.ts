/** Prints the head of a table and returns the function that prints a row. The first column holds names. */
export function startTable(columns: string[], nameWidth: number): (cells: string[]) => void {
  const widths = columns.map((title, index) => (index ? title.length : nameWidth));
  const printRow = (cells: string[]) =>
    console.log(`| ${cells.map((cell, index) => (index ? cell.padStart(widths[index] ?? 0) : cell.padEnd(nameWidth))).join(' | ')} |`);
  printRow(columns);
  printRow(widths.map((width, index) => (index ? ':'.padStart(width, '-') : '-'.repeat(width))));
  return printRow;
}
