<div w-class="line" style="width: {{it.width || 1}}px; height: {{it.height || 1}}px; top: {{it.top || 1}}px; left: {{it.left || 1}}px; background-color: {{it.color || '#000'}}"></div>
