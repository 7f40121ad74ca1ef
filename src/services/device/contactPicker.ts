import { Capacitor, registerPlugin } from '@capacitor/core';

interface ContactsPlugin {
  pickContacts(options: {
    fields: string[];
    multiple: boolean;
  }): Promise<{ contacts?: { phoneNumbers?: { value?: string; number?: string }[] }[] }>;
}

interface BrowserContacts {
  select(fields: string[], options: { multiple: boolean }): Promise<{ tel?: string[] }[]>;
}

const Contacts = registerPlugin<ContactsPlugin>('Contacts');

export const hasContactPicker = (): boolean => Capacitor.isPluginAvailable('Contacts') || 'contacts' in navigator;

/** Lets the user pick contacts and returns each one's phone numbers. Null if neither the phone app nor the browser has a picker. */
export async function pickContacts(): Promise<string[][] | null> {
  try {
    const { contacts = [] } = await Contacts.pickContacts({ fields: ['phoneNumbers', 'displayName'], multiple: true });
    return contacts.map(({ phoneNumbers = [] }) => phoneNumbers.map(({ value, number }) => value || number || ''));
  } catch {
    const picker = (navigator as { contacts?: BrowserContacts }).contacts;
    return picker ? (await picker.select(['name', 'tel'], { multiple: true })).map(({ tel = [] }) => tel) : null;
  }
}
