<div w-class="half">
    <div w-class="row">
        {{if it.image}}<img src="{{it.image}}" w-class="icon" />{{end}}
        {{if it.text}}<span w-class="text" style="color: {{it.color || '#fff'}};">{{it.text}}</span>{{end}}
    </div>
</div>
