export { RecordSection as WorkOrderSection } from '../../../components/record-section/record-section';
