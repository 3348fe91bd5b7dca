#!/bin/bash
# Sourced by run, test and bench: installs the Debian packages that are missing.
packages="${more_packages:-} g++ cmake ninja-build ccache pkg-config ca-certificates
  juce-modules-source-data libfreetype-dev libjpeg-dev libpng-dev libcurl4-openssl-dev libssl-dev libspdlog-dev libgtest-dev
  libboost-dev libboost-serialization-dev nlohmann-json3-dev libprotobuf-dev protobuf-compiler libwebkit2gtk-4.1-dev libxext-dev
  python3 fonts-noto-cjk librsvg2-bin bootstrap-icons
  xvfb openbox trayer xdotool x11-utils scrot"
installed=" $(dpkg-query -W -f='${db:Status-Status}:${Package} ' $packages 2>/dev/null || true)"
missing=""
for p in $packages; do
  [[ $installed == *" installed:$p "* ]] || missing+=" $p"
done
if [ -n "$missing" ]; then
  echo "Installing$missing"
  as_root=""
  [ "$(id -u)" = 0 ] || as_root=sudo
  $as_root apt-get update -q
  framework=$(apt-cache show --no-all-versions juce-modules-source-data 2>/dev/null | sed -n 's/^Version: //p' || true)
  if [[ $framework != 7.0.5* ]]; then
    echo "Vorantis needs version 7.0.5 of the framework JUCE, as Debian 12 has it; here it is ${framework:-missing}." >&2
    exit 1
  fi
  $as_root env DEBIAN_FRONTEND=noninteractive apt-get install -y -q --no-install-recommends $missing
fi
