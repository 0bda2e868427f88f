/*
 * Declares the call that loads the campaigns, then opens their calendar.
 */
#pragma once

void OpenEventsCalendar();
