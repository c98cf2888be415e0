const title = document.createElement('h1')
title.textContent = 'Preparación física'
document.getElementById('app')!.append(title)
