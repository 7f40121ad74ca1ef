/*
 * Lays out tabular data for narrow screens while keeping real table markup. Columns and cells are
 * matched by position alone.
 */
import type { ReactNode } from 'react';
import { cx } from '#/client/kit/index.ts';

interface DataTableProps {
  label: string;
  /**
   * Titles serve as React keys, so they have to be unique within a table. className can widen a
   * cell, for example with col-span-2.
   */
  columns: { title: string; className?: string }[];
  /**
   * Cells must be in the order of the columns; a missing one leaves its heading with nothing
   * below.
   */
  rows: { id: string; cells: ReactNode[] }[];
}

/** A table for a narrow column: each row is a grid of three columns, and its cells carry their headings. */
export function DataTable({ label, columns, rows }: DataTableProps) {
  // Screen readers get the headings from the visually hidden thead, so the visible copy in each
  // cell is aria-hidden to avoid reading them twice.
  return (
    <table aria-label={label} className="surface relative block text-sm tabular-nums">
      <thead className="sr-only">
        <tr>
          {columns.map(({ title }) => (
            <th key={title} scope="col">
              {title}
            </th>
          ))}
        </tr>
      </thead>
      <tbody className="block divide-y divide-hairline">
        {rows.map(({ id, cells }) => (
          <tr key={id} className="grid grid-cols-[7fr_6fr_4fr] gap-3 p-4">
            {columns.map(({ title, className }, index) => (
              <td key={title} className={cx('text-soft wrap-anywhere', className)}>
                <span aria-hidden className="block text-xs text-muted">
                  {title}
                </span>
                {cells[index]}
              </td>
            ))}
          </tr>
        ))}
      </tbody>
    </table>
  );
}
