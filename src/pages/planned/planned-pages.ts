import type { Opening } from '../../providers/navigation/pages';

/** Whatever the openers of a screen that isn't there yet want to give it. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any
type Planned = Opening<any, any>;

declare module '../../providers/navigation/pages' {
  interface Pages {
    StockToolsBookingsEditPage: Planned;
    StockToolsBookingsPage: Planned;
    StockToolsCreatePage: Planned;
    StockToolsIssuePage: Planned;
    StockToolsListPage: Planned;
    StockToolsReturnPage: Planned;
    StockToolsViewPage: Planned;
    EngCalibrationsCreatePage: Planned;
    EngCalibrationsDetailsPage: Planned;
    EngCalibrationsListPage: Planned;
    EngMpHistoryPage: Planned;
    EngMpListPage: Planned;
    EngMpPage: Planned;
    EngDocumentsListPage: Planned;
    EngProjectsCreatePage: Planned;
    EngProjectsListPage: Planned;
    EngProjectsViewPage: Planned;
  }
}
