#!/bin/bash
# webcharts.sh FOLDER: fetches two open charts for web pages and a browser without a window to draw them.
set -euo pipefail
mkdir -p "$1"
cd "$1"
missing=()
command -v npm >/dev/null || missing+=(npm)
command -v chromium-headless-shell >/dev/null || missing+=(chromium-headless-shell)
if [ ${#missing[@]} -gt 0 ]; then
  as_root=""
  [ "$(id -u)" = 0 ] || as_root=sudo
  $as_root env DEBIAN_FRONTEND=noninteractive apt-get install -y -q --no-install-recommends "${missing[@]}"
fi
for package in klinecharts@10.0.2 lightweight-charts@5.4.0; do
  name=${package%@*}
  [ -d "$name" ] && continue
  npm pack --silent "$package" >/dev/null
  mkdir "$name.new"
  tar xzf "$name-${package#*@}.tgz" -C "$name.new"
  mv "$name.new" "$name"
done
touch fetched
