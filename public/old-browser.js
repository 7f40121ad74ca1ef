// Runs on its own and in old syntax, because browsers that need this message cannot run the app.
(() => {
  if (Array.prototype.findLast && window.CSSLayerBlockRule) return;
  var message = document.createElement('div');
  message.setAttribute('role', 'alert');
  message.style.cssText =
    'position:fixed;top:0;right:0;bottom:0;left:0;z-index:99;padding:35vh 24px 0;background:#000;color:#e5e7eb;font:500 16px/24px system-ui,sans-serif;text-align:center';
  message.innerHTML =
    '<b style="font-size:22px;color:#fff">Please update your browser</b><br><br>Kelumi needs Safari 16.4, Chrome 111, Firefox 128 or a newer version.';
  document.body.appendChild(message);
})();
