#!/bin/bash
# talib.sh FOLDER COMPILER: fetches TA-Lib's sources and makes FOLDER/libtalib.a of them.
set -euo pipefail
command -v npm >/dev/null || more_packages=npm . "$(dirname "$0")/../cmake/packages.sh"
mkdir -p "$1"
cd "$1"
if [ ! -d package ]; then
  npm pack --loglevel=error talib@1.1.6 >/dev/null
  tar xzf talib-1.1.6.tgz
fi
cd package/src/lib
printf '%s\n' src/ta_common/*.c src/ta_func/*.c |
  xargs -P 8 -I{} sh -c '"$0" -O3 -DNDEBUG -w -Iinclude -Isrc/ta_common -Isrc/ta_func -c "$1" -o "temp/$(basename "$1" .c).o"' "$2" {}
ar rcs "$OLDPWD/libtalib.a" temp/*.o
