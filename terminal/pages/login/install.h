#pragma once

void installLogin();        // the login window, for the frame
