// The fields of these classes are compiled here.
#include "publisher/social/chat/chat_frames.h"
