import { DateField } from '../date-field/date-field';
import { PickerRow } from '../picker-row/picker-row';
import { SCREEN_PARTS } from '../screen-parts';
import { ChoiceRow } from './choice-row';
import { DocumentFooter } from './document-footer';
import { DocumentForm } from './document-form';
import { DocumentHeader } from './document-header';
import { DocumentLines } from './document-lines';
import { DocumentSignature } from './document-signature';
import { DocumentSteps } from './document-steps';

/** What the screen of a document is built of. The compiler keeps only what a template uses. */
export const DOCUMENT_PARTS = [
  SCREEN_PARTS,
  ChoiceRow,
  DateField,
  DocumentFooter,
  DocumentForm,
  DocumentHeader,
  DocumentLines,
  DocumentSignature,
  DocumentSteps,
  PickerRow,
] as const;
