/** What events say in English in every language. */
export const EventTexts = {
  announcementBody:
    'Celebrate member event attendance with first and 10th event milestone cards on Zorvi',
  announcementPoints: [
    'Unique and branded with your group’s logo',
    'Delivered directly to your members for easy download or social media shares',
    'Generated automatically by Zorvi with no cost to you',
  ],
  announcementTitle: 'Event milestone cards',
  onlyForAdmins: 'Only visible to admins and hosts',
  storiesNeedPhone: 'Stories are shared from a phone with Instagram.',
  today: 'Today',
}
