import { MOBILE } from '../../providers/server/eam-server';

export const REPORTS = `${MOBILE}/reports/customized`;

/** A report that the site has put together, with the days that it shows at first ("YYYY-MM-DD"). */
export interface CustomizedReport {
  report_id: number;
  report_name: string;
  start_date: string;
  end_date: string;
}

/** What a report is asked for: days as "YYYY-MM-DD", and a location, 0 for all. */
export interface ReportRange {
  start_date: string;
  end_date: string;
  location_id: number;
}
