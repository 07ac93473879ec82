<div class="cover center"><span w-class="name" style="color: {{it.color || '#fff'}};">{{it.text}}</span></div>
