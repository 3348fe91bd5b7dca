#!/bin/bash
# Sourced: build.sh PRESET [TARGETS...] configures and builds, and says so. Shows the reason when it fails.
preset=$1; shift
echo "Building ($preset)"
if ! configured=$(cmake --preset "$preset" 2>&1); then
  echo "$configured"
  exit 1
fi
ninja -C "build/$preset" -j"$(nproc)" "$@"
set --
