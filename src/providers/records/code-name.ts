export interface CodeName {
  id: number;
  code: string;
  name: string;
}
