#pragma once

void installSettings();     // side bars of page files and the station dialog, for the frame
