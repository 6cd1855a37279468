// Every settings record as a page of the debug console, made from its list of fields.
//
// A value can be changed there until the game ends; whoever listens for new settings hears of it. Those that
// the server may set show their key. Secrets stay covered.
#pragma once

void addSettingsPages();
