// The debug console's group "Social": the only host that the social client has in this game.
#pragma once

void addSocialCheats();
