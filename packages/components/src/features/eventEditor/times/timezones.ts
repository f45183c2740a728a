import type {TextKey} from '@/translations/textKeys'
import {t} from '@/translations/translate'

/** The selectable time zones, in the order of the menu, grouped by the offset in their label. */
const zones = `
-10:00 Pacific/Honolulu
-09:00 America/Anchorage
-08:00 America/Los_Angeles America/Tijuana America/Vancouver America/Whitehorse
-07:00 America/Dawson_Creek America/Denver America/Edmonton America/Hermosillo America/Phoenix America/Yellowknife
-06:00 America/Chicago America/Mexico_City America/Regina America/Tegucigalpa America/Winnipeg
-05:00 America/New_York America/Toronto
-04:00 America/Halifax America/La_Paz America/Manaus America/Martinique America/Port_of_Spain America/Porto_Velho America/Puerto_Rico America/Santo_Domingo America/Thule Atlantic/Bermuda
-03:30 America/St_Johns
-03:00 America/Araguaina America/Argentina/Buenos_Aires America/Bahia America/Belem America/Cayenne America/Fortaleza America/Godthab America/Maceio America/Miquelon America/Montevideo America/Paramaribo America/Recife America/Santiago
-02:00 America/Sao_Paulo
-03:00 Antarctica/Palmer Antarctica/Rothera Atlantic/Stanley
-02:00 America/Noronha Atlantic/South_Georgia
-01:00 America/Scoresbysund Atlantic/Azores Atlantic/Cape_Verde
+00:00 Africa/Abidjan Africa/Accra Africa/Bissau Africa/Casablanca Africa/El_Aaiun Africa/Monrovia America/Danmarkshavn Atlantic/Canary Atlantic/Faroe Atlantic/Reykjavik Etc/UTC Europe/Dublin Europe/Lisbon Europe/London
+01:00 Africa/Algiers Africa/Ceuta Africa/Lagos Africa/Ndjamena Africa/Tunis
+02:00 Africa/Windhoek
+01:00 Europe/Amsterdam Europe/Andorra Europe/Belgrade Europe/Berlin Europe/Brussels Europe/Budapest Europe/Copenhagen Europe/Gibraltar Europe/Luxembourg Europe/Madrid Europe/Malta Europe/Monaco Europe/Oslo Europe/Paris Europe/Prague Europe/Rome Europe/Stockholm Europe/Tirane Europe/Vienna Europe/Warsaw Europe/Zurich
+02:00 Africa/Cairo Africa/Johannesburg Africa/Maputo Africa/Tripoli Asia/Amman Asia/Beirut Asia/Damascus Asia/Gaza Asia/Jerusalem Asia/Nicosia Europe/Athens Europe/Bucharest Europe/Chisinau Europe/Helsinki Europe/Istanbul Europe/Kaliningrad Europe/Kiev Europe/Riga Europe/Sofia Europe/Tallinn Europe/Vilnius
+03:00 Africa/Khartoum Africa/Nairobi Antarctica/Syowa Asia/Baghdad Asia/Qatar Asia/Riyadh Europe/Minsk Europe/Moscow
+03:30 Asia/Tehran
+04:00 Asia/Baku Asia/Dubai Asia/Tbilisi Asia/Yerevan Europe/Samara Indian/Mahe Indian/Mauritius Indian/Reunion
+04:30 Asia/Kabul
+05:00 Antarctica/Mawson Asia/Aqtau Asia/Aqtobe Asia/Ashgabat Asia/Dushanbe Asia/Karachi Asia/Tashkent Asia/Yekaterinburg Indian/Kerguelen Indian/Maldives
+05:30 Asia/Calcutta Asia/Colombo
+05:45 Asia/Katmandu
+06:00 Antarctica/Vostok Asia/Almaty Asia/Bishkek Asia/Dhaka Asia/Omsk Asia/Thimphu Indian/Chagos
+06:30 Asia/Rangoon Indian/Cocos
+07:00 Antarctica/Davis Asia/Bangkok Asia/Hovd Asia/Jakarta Asia/Krasnoyarsk Asia/Saigon Asia/Ho_Chi_Minh Indian/Christmas
+08:00 Antarctica/Casey Asia/Brunei Asia/Choibalsan Asia/Hong_Kong Asia/Irkutsk Asia/Kuala_Lumpur Asia/Macau Asia/Makassar Asia/Manila Asia/Shanghai Asia/Singapore Asia/Taipei Asia/Ulaanbaatar Australia/Perth
+08:30 Asia/Pyongyang
+09:00 Asia/Dili Asia/Jayapura Asia/Seoul Asia/Tokyo Asia/Yakutsk Pacific/Palau
+10:30 Australia/Adelaide
+09:30 Australia/Darwin
+10:00 Antarctica/DumontDUrville Asia/Magadan Asia/Vladivostok Australia/Brisbane
+11:00 Australia/Hobart Australia/Sydney
+10:00 Pacific/Chuuk Pacific/Guam Pacific/Port_Moresby
+11:00 Pacific/Efate Pacific/Guadalcanal Pacific/Kosrae Pacific/Norfolk Pacific/Noumea Pacific/Pohnpei
+12:00 Asia/Kamchatka
+13:00 Pacific/Auckland Pacific/Fiji
+12:00 Pacific/Funafuti Pacific/Kwajalein Pacific/Majuro Pacific/Nauru Pacific/Tarawa Pacific/Wake Pacific/Wallis
+14:00 Pacific/Apia
+13:00 Pacific/Enderbury Pacific/Fakaofo Pacific/Tongatapu
+14:00 Pacific/Kiritimati
`

export const SUPPORTED_TIMEZONES = zones
  .trim()
  .split('\n')
  .flatMap(line => {
    const [offset = '', ...ids] = line.split(' ')
    return ids.map(id => ({
      id,
      get label() {
        return `(${offset}) ${t(`timezones:${id}` as TextKey)}`
      },
    }))
  })
