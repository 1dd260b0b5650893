import { sesion } from './sesion.ts';

/** What the server files a record's pictures and documents under: its code and the company. */
export const referenciaDe = (codigo: string): string => `${codigo}-${sesion.leer('id_emp_kiv')}`;
