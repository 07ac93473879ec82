<div class="cover center">{{if it.image}}<img src="{{it.image}}" w-class="sign" />{{end}}</div>
