import type { ReactNode } from 'react';

interface DataTableProps {
  label: string;
  columns: string[];
  rows: { id: string; cells: ReactNode[] }[];
}

export function DataTable({ label, columns, rows }: DataTableProps) {
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: long amounts can make the table wider than a phone, and the keyboard has to scroll it
    <section tabIndex={0} aria-label={label} className="overflow-x-auto rounded-sheet bg-panel ring-1 ring-hairline ring-inset">
      <table className="w-full text-left text-xs tabular-nums">
        <thead className="text-muted">
          <tr>
            {columns.map((column) => (
              <th key={column} scope="col" className="px-1 py-3 align-bottom font-semibold first:pl-3.5 last:pr-3.5">
                {column}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {rows.map(({ id, cells }) => (
            <tr key={id} className="border-t border-hairline">
              {columns.map((column, index) => (
                <td key={column} className="px-1 py-3 align-top text-soft first:min-w-15.5 first:pl-3.5 last:pr-3.5">
                  {cells[index]}
                </td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </section>
  );
}
