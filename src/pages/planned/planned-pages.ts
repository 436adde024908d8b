import type { Opening } from '../../providers/navigation/pages';

/** Whatever the openers of a screen that isn't there yet want to give it. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any
type Planned = Opening<any, any>;

declare module '../../providers/navigation/pages' {
  interface Pages {
    AssetMouldHistoryPage: Planned;
    AssetMouldListPage: Planned;
    AssetMouldPage: Planned;
    AssetParameterListPage: Planned;
    AssetParameterPage: Planned;
    AssetRegisterCalibrationPage: Planned;
    AssetRegisterFaultTreePage: Planned;
    AssetRegisterFreetableFormPage: Planned;
    AssetRegisterFreetablePage: Planned;
    AssetRegisterHistoryPage: Planned;
    AssetRegisterLifecyclePage: Planned;
    AssetRegisterMovementPage: Planned;
    AssetRegisterParametersPage: Planned;
    AssetUsedInPage: Planned;
    ModalSearchIssuePage: Planned;
    StockReturnsCreatePage: Planned;
    StockReturnsListPage: Planned;
    StockReturnsSpPage: Planned;
    StockReturnsSpSearchPage: Planned;
    StockAdjustmentsCreatePage: Planned;
    StockAdjustmentsListPage: Planned;
    StockAdjustmentsSpListPage: Planned;
    StockAdjustmentsSpPage: Planned;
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
