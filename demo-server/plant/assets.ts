import type { Location } from './locations';

export interface Asset {
  id: number;
  code: string;
  name: string;
  location_id: number;
  /** The machine that it is a part of, or 0. */
  parent_id: number;
}

/** An indented asset is a part of the one above it. */
const REGISTER = `
@WN-MELT-F1
SF-110 Schachtschmelzofen 1
  SF-110-B Burner
  SF-110-L Charging lift
SF-111 Warmhalteofen 1
@WN-MELT-F2
SF-120 Schachtschmelzofen 2
  SF-120-B Burner
  SF-120-L Charging lift
SF-121 Warmhalteofen 2
@WN-MELT-F
CR-101 Overhead crane 10 t
FL-101 Ladle transport truck
EX-101 Flue gas extraction
@WN-MELT-S
CR-105 Scrap crane with magnet
SC-101 Truck scale
@WN-CAST-A1
DC-210 Druckgießmaschine 840 t
  DC-210-H Hydraulic unit
  DC-210-V Vacuum unit
  DC-210-T Die heating and cooling unit
RB-210 Removal robot
TP-210 Trimming press
A/B#1 Conveyor between lines A and B
@WN-CAST-A2
DC-220 Druckgießmaschine 840 t
  DC-220-H Hydraulic unit
  DC-220-V Vacuum unit
RB-220 Removal robot
TP-220 Trimming press
@WN-CAST-B1
DC-230 Druckgießmaschine 1600 t mit Mehrfach-Vakuumsystem und automatischer Formsprüheinrichtung
  DC-230-H Hydraulic unit
  DC-230-S Spraying unit
RB-230 Spraying robot
RB-231 Removal robot
TP-230 Trimming press
@WN-CAST
CR-201 Overhead crane 20 t
LT-201 Leak test bench
XR-201 X-ray cabin
@WN-MACH-1
MC-301 Machining centre 1
  MC-301-S Spindle
  MC-301-C Chip conveyor
MC-302 Machining centre 2
  MC-302-S Spindle
MC-303 Machining centre 3
MC-304 Machining centre 4
WA-301 Parts washer
@WN-MACH-2
TU-301 Turning lathe 1
TU-302 Turning lathe 2
TU-303 Turning lathe 3
GR-301 Grinding machine
CM-301 Coordinate measuring machine
@WN-SURF
SB-401 Shot blasting machine
PC-401 Pulverbeschichtungsanlage
  PC-401-O Curing oven
  PC-401-K Overhead conveyor
  PC-401-F Powder recovery filter
PT-401 Pre-treatment bath
@WN-UTIL-C
CO-501 Screw compressor 1
CO-502 Screw compressor 2
CO-503 Screw compressor 3
DR-501 Compressed air dryer
@WN-UTIL-W
CT-501 Cooling tower
WT-501 Water treatment
@WN-UTIL-W1
PU-501 Cooling water pump 1
  PU-501-M Motor
PU-502 Cooling water pump 2
  PU-502-M Motor
PU-503 Sump pump
@WN-UTIL-E
TR-501 Transformer 20 kV
GE-501 Emergency generator
UP-501 Battery system
@WN-LOG
FL-601 Forklift 1
FL-602 Forklift 2
FL-603 Forklift 3
WR-601 Pallet wrapper
DO-601 Loading dock 1
DO-602 Loading dock 2
`;

export function createAssets(locations: Location[]): Asset[] {
  const assets: Asset[] = [];
  let location_id = 0;
  let machine = 0;
  const locate = (code: string) => locations.find((location) => location.code === code)!.id;
  const add = (code: string, name: string, parent_id = 0) => {
    const id = 1001 + assets.length;
    assets.push({ id, code, name, location_id, parent_id });
    return id;
  };
  for (const line of REGISTER.trim().split('\n')) {
    const [, indent, code, name] = /^( *)(\S+) ?(.*)$/.exec(line)!;
    if (code!.startsWith('@')) location_id = locate(code!.slice(1));
    else if (indent) add(code!, name!, machine);
    else machine = add(code!, name!);
  }
  location_id = locate('WN-UTIL-W1V');
  for (let valve = 1; valve <= 250; valve++)
    add(`VA-${String(valve).padStart(3, '0')}`, `Cooling water valve ${valve}`);
  return assets;
}
