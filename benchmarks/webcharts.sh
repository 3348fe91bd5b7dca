#!/bin/bash
# webcharts.sh FOLDER: fetches two open charts for web pages and a browser without a window to draw them.
set -euo pipefail
more_packages=chromium-headless-shell
command -v npm >/dev/null || more_packages+=" npm"
. "$(dirname "$0")/../cmake/packages.sh"
mkdir -p "$1"
cd "$1"
for package in klinecharts@10.0.2 lightweight-charts@5.4.0; do
  name=${package%@*}
  [ -d "$name" ] && continue
  npm pack --loglevel=error "$package" >/dev/null
  mkdir "$name.new"
  tar xzf "$name-${package#*@}.tgz" -C "$name.new"
  mv "$name.new" "$name"
done
touch fetched
