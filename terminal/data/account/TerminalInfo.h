#pragma once

// What a broker is told about the terminal behind a sign-in: addresses, network card, disk, processor, program version.
// No function fails: what is unknown is "NA" or empty. The ones marked * ask the network and may take seconds: never on
// the message thread.

#include <string>

#include "sys/Machine.h"

std::string getStationText (bool v4);                   // * all of the others, joined by ";"

std::string getPublicIp (bool v4);                      // *
std::string getStunPort();                              // *
std::string getLocalIpv4();
std::string getMacAddress();
std::string getVolumeSerialText (std::uint32_t serial = sys::systemVolume().serial);
std::string getComputerName();
std::string getCpuIdText();
std::string getSystemDiskInfo();
std::string getSystemVolumeInfo (std::uint32_t serial = sys::systemVolume().serial);
std::string getClientVersionText();

bool isValidIpAddress (const std::string&, bool v4);
bool isVirtualAdapter (const std::string& description);
