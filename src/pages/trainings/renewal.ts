import dayjs from 'dayjs';
import { isNoTime } from '../../providers/server/server-time';

/** One time for which a test or a certificate holds; the dates as the server writes them. */
export interface Renewal {
  issue_date: string;
  expiration_date: string;
  review_date: string;
  issuer: string;
  remarks: string;
}

type Prefixed = Partial<Record<string, string | null>>;

/** The server names the members after the kind of record: "test_renewal_issuer". */
export function renewalsOf(rows: object[], prefix: string): Renewal[] {
  return rows.map((row) => {
    const text = (member: string) => (row as Prefixed)[`${prefix}_${member}`] ?? '';
    const date = (member: string) => (isNoTime(text(member)) ? '' : text(member));
    return {
      issue_date: date('issue_date'),
      expiration_date: date('expiration_date'),
      review_date: date('review_date'),
      issuer: text('issuer'),
      remarks: text('remarks'),
    };
  });
}

/** The last day that is covered, and how far it is away; undefined when no renewal names one. */
export function expiryOf(renewals: Renewal[]): { date: string; days: number } | undefined {
  const dates = renewals.map(({ expiration_date }) => expiration_date).filter((date) => dayjs(date).isValid());
  const date = dates.sort((one, other) => dayjs(one).diff(other)).at(-1);
  return date ? { date, days: dayjs(date).startOf('day').diff(dayjs().startOf('day'), 'day') } : undefined;
}
