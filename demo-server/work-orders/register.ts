/** Work orders written by people: type, priority, speciality, status, day of the schedule from today (- none), asset, name. */
export const WRITTEN = `
BD 1 MEC 3 0 TP-210 Oil drips from a hydraulic hose of the trimming press
BD 1 HYD 3 0 DC-210-V Vacuum is not reached, cell A1 makes scrap
BD 1 ELE 5 0 PC-401-K Overhead conveyor stops, its motor protection trips again and again
BD 1 AUT 3 0 RB-230 Sprühroboter verliert nach jedem Neustart seine Referenzposition und fährt gegen die geöffnete Schutztür
BD 1 UTI 3 0 CO-502 Compressor switches off because the oil gets too hot
REP 2 MEC 5 0 A/B#1 Belt of the conveyor runs to the left
SAF 1 ELE 3 0 TR-501 Fence of the transformer: earthing strap torn off
REP 2 UTI 3 0 SF-110-B Burner ignites only at the third attempt
SAF 1 MEC 3 0 DO-601 Dock leveller: safety flap does not lock
REP 2 MEC 3 1 MC-301-S Spindle bearing hums above 8000 rpm
REP 3 HYD 3 -1 DC-230-H Oil cooler dirty, oil temperature rises in the afternoon
REP 2 MEC 1 -3 FL-602 Gabelstapler 2: Hubkette gelängt, Ersatzkette ist bestellt
REP 3 ELE 3 2 CR-105 Magnet of the scrap crane drops out at full load
REP 3 AUT 4 -2 TP-220 Light curtain stops the press without a reason
REP 3 MEC 3 -4 MC-301-C Chip conveyor jams with long chips
BD 2 MEC 3 0 CR-201 Hook block squeaks when lifting
REP 3 UTI 2 -6 CT-501 Fan of the cooling tower out of balance, with the supplier for balancing
REP 4 MEC 0 - SB-401 Door seal of the shot blasting machine worn
REP 4 ELE 0 - GR-301 Work light flickers
REP 3 HYD 0 - TP-230 Cylinder creeps down during the break
SAF 2 MEC 0 - LT-201 Sharp edge at the table of the leak test bench
REP 4 UTI 0 - DR-501 Condensate drain whistles
REP 3 AUT 0 - CM-301 Coordinate measuring machine reports a wrong room temperature
BD 2 ELE 0 - WR-601 Turntable of the pallet wrapper does not start
REP 3 MEC 6 -1 TU-302 Jaw chuck re-ground and aligned
REP 2 ELE 6 -2 PU-501-M Motor bearing replaced, connection box sealed again
BD 1 HYD 6 -1 DC-220-H Pressure loss at the accumulator
REP 3 AUT 7 -5 RB-210 Gripper sensor replaced
BD 2 UTI 7 -4 CO-501 Suction valve stuck
MOD 4 MEC 3 9 WA-301 Parts washer: additional drip tray under the exit
MOD 3 AUT 3 6 DC-220 Show the cycle counter on the panel of the shift leader
ENE 4 UTI 3 12 DR-501 Wärmerückgewinnung der Drucklufttrocknung an die Heizung der Umkleideräume im Verwaltungsgebäude anschließen
ENE 3 ELE 4 -8 WT-501 Frequency converter for the circulation pump
MOD 4 HYD 0 - DC-210-H Second return filter for oil changes without a standstill
ENE 4 MEC 6 -3 PC-401-O Insulation of the curing oven door renewed
REP 3 MEC 3 3 CR-101 Rope guide of the ladle crane worn on one side
REP 2 AUT 3 1 XR-201 X-ray cabin: door contact reports with a delay
REP 3 HYD 3 4 TP-210 Replace the pressure gauge of the trimming press
REP 3 ELE 3 5 UP-501 Battery system: cell 14 with low voltage
REP 4 MEC 3 8 FL-601 Seat of forklift 1 torn
REP 3 UTI 3 1 SF-110-B Flame detector of the burner dirty
`;

/** Archived and cancelled ones, in the same form. */
export const PAST = `
INS 3 MEC 8 -7 MC-301 Weekly inspection
INS 3 MEC 8 -8 MC-302 Weekly inspection
INS 3 MEC 8 -9 TU-301 Weekly inspection
BD 1 ELE 8 -9 CR-201 Crane does not lift: relay replaced
PM 3 UTI 8 -10 CO-501 Monthly maintenance
PM 3 UTI 8 -10 CO-502 Monthly maintenance
BD 1 HYD 8 -12 DC-230-H Pump of the hydraulic unit seized
REP 3 AUT 9 -13 RB-231 Gripper too slow: set by production
LUB 4 MEC 8 -14 CR-101 Lubrication by plan
INS 2 ELE 8 -15 DC-220 Test of the emergency stops
MOD 3 MEC 8 -17 WR-601 Geländer an der Palettenaufgabe bis zur Lichtschranke verlängert
REP 2 MEC 8 -18 TP-210 Hose at the right cylinder replaced
INS 3 MEC 8 -21 MC-301 Weekly inspection
ENE 4 UTI 8 -24 CO-503 Pressure lowered by half a bar
BD 1 MEC 8 -26 PC-401-K Chain of the overhead conveyor torn
REP 4 ELE 9 -28 WA-301 Lamp of the parts washer: found in order
INS 3 HYD 8 -30 DC-210-H Oil sample
`;

/** Closed repairs with what was found: day, failure mode, mechanism, cause, activity; then as above. */
export const FAILURES = `
-41 LEAK WEAR LUBR REPL REP 2 HYD TP-210 Hose at the left cylinder leaks
-63 LEAK WEAR LUBR REPL REP 2 HYD TP-210 Hose at the accumulator leaks
-88 LEAK WEAR LUBR CLEAN REP 3 HYD TP-210 Drips at the tank
-97 LEAK WEAR ASSY REPL REP 2 HYD TP-210 Verschraubung am Verteilerblock undicht, Dichtring gequetscht
-120 LEAK FAT MAT REPL REP 2 HYD TP-210 Hose burst under load
-131 VIB CRACK OVER REPA REP 2 MEC TP-210 Frame shakes with each stroke
-140 TRIP SHORT ERR RESET BD 1 ELE TP-210 Motor protection tripped
-52 LEAK WEAR LUBR REPL REP 2 HYD TP-220 Hose at the right cylinder leaks
-75 JAM CLOG OVER CLEAN BD 1 MEC TP-220 Scrap blocks the chute
-110 LEAK CRACK OVER REPL REP 2 HYD TP-230 Cylinder head cracked
`;

export interface Step {
  name: string;
  details?: string;
  /** Asks for a reading of the asset's parameter. */
  reading?: true;
  remark?: true;
  picture?: true;
  /** 1 QR code, 2 RFID, 3 NFC. */
  scan?: number;
  /** One of them is the result. */
  choices?: string[];
  tool?: string;
  /** Name of the reference picture. */
  image?: string;
}

export const CHECKLISTS: Record<'round' | 'lubrication' | 'electric' | 'utilities', Step[]> = {
  round: [
    { name: 'Guards closed and undamaged' },
    { name: 'Read the parameter', details: 'Wait until the machine has run for <b>ten minutes</b>.', reading: true },
    { name: 'Condition of the hoses', choices: ['Dry', 'Sweating', 'Leaking'] },
    { name: 'Note what the operator reports', remark: true },
    { name: 'Photograph the type plate and the filter display', picture: true, image: 'filter-display.png' },
    { name: 'Scan the machine and check the emergency stop', scan: 1 },
  ],
  lubrication: [
    { name: 'Clean the lubrication points', tool: 'Lint-free cloth' },
    {
      name: 'Grease the guides',
      details: '<ul><li>left: 4 strokes</li><li>right: 4 strokes</li></ul>',
      tool: 'Grease gun',
    },
    { name: 'Top up the central lubrication' },
  ],
  electric: [
    { name: 'Press every emergency stop and check that the machine stops', details: 'Start at the main panel.' },
    { name: 'Clean the filter mats of the cabinet' },
    { name: 'Temperature of the cabinet', reading: true },
  ],
  utilities: [
    { name: 'Drain the condensate' },
    { name: 'Read the parameter', reading: true },
    { name: 'Hold the phone to the tag and check for leaks', scan: 3 },
    { name: 'Replace the filter when the display is red', choices: ['Green', 'Red, replaced'] },
  ],
};

/** Work that maintenance plans release: plan, type, priority, speciality, checklist, assets, name. */
export const PLANNED = `
MP-101 INS 3 MEC round MC-301,MC-302,MC-303,MC-304,TU-301,TU-302,TU-303,GR-301 Weekly inspection
MP-102 LUB 4 MEC lubrication CR-101,CR-105,CR-201,SB-401,PC-401-K,TP-210,TP-220,TP-230 Lubrication by plan
MP-103 PM 3 UTI utilities CO-501,CO-502,CO-503,DR-501,PU-501,PU-502,PU-503 Monthly maintenance
MP-104 INS 2 ELE electric DC-210,DC-220,DC-230,PC-401,WA-301,SB-401 Test of the emergency stops
MP-105 PM 3 HYD round DC-210-H,DC-220-H,DC-230-H Ölprobe, Schlauchkontrolle und Dichtheitsprüfung des Hydraulikaggregats
MP-106 PM 3 AUT electric RB-210,RB-220,RB-230,RB-231 Brake test and batteries of the axes
MP-107 INS 3 MEC lubrication FL-601,FL-602,FL-603 Jährliche Prüfung nach Betriebssicherheitsverordnung
`;

/** Every kind of task, sixty in all. */
export const ROUND = 'DC-210,DC-210-H,DC-220,DC-220-H,DC-230,DC-230-H,TP-210,TP-220,TP-230,A/B#1'.split(',');

/** What an asset demands of those who work on it. */
export const SITE_RULES: Record<
  string,
  {
    /** 1 a reminder, 2 a signature, 3 a finished work permit before the start. */
    authorisation?: 1 | 2 | 3;
    safety?: string;
    forbidden?: string;
    /** The only trade that is trained for it. */
    trade?: string;
    position?: [latitude: number, longitude: number];
  }
> = {
  'TP-210': { safety: '<p>Relieve the accumulator <b>before</b> loosening a hose: 160 bar.</p>' },
  'TR-501': {
    authorisation: 2,
    safety: '<ol><li>Switch off</li><li>Secure</li><li>Test</li><li>Earth</li></ol>',
    forbidden: '<p>No metal ladders. No work alone.</p>',
    trade: 'ELE',
    position: [53.5093, 9.9631],
  },
  'SF-110-B': { authorisation: 3, safety: '<p>Close the gas valve G1 and wait for five minutes.</p>' },
  'CR-201': { authorisation: 1, forbidden: '<p>Nobody stands under the hook.</p>' },
  'CT-501': { position: [53.5101, 9.9617] },
};

/** Work of process preparation that goes with the repairs of an asset. */
export const PROCEDURES = [
  {
    asset: 'MC-301-S',
    code: 'SOP-11',
    name: 'Drain the coolant and move the axes apart',
    after: 0,
    remark: '20 minutes',
  },
  { asset: 'MC-301-S', code: 'SOP-12', name: 'Warm up the spindle in steps', after: 1, remark: 'Not above 4000 rpm' },
  { asset: 'DC-210-V', code: 'SOP-21', name: 'Trial run with ten parts', after: 1, remark: 'Show them to quality' },
  { asset: 'DC-210-V', code: 'SOP-22', name: 'Vent the tank and lock its valves', after: 0, remark: '5 minutes' },
];
