/** Gigabytes that a disk should have left, at least. */
const reserva = 60;

export const hayEspacio = (libre: string): boolean => Number(libre) > reserva;

/** The journal is taken in again by each backup. One that fills half of the disk says that there was none. */
export const journalSano = (journal: string, disco: string): boolean =>
  !(Number(disco) > 0 && Number(journal) > Number(disco) / 2);
