// What the debug console offers for advertisements and analytics.
#pragma once

class Advertising;

void addAdsCheats(Advertising& ads);
void addAnalyticsCheats();
