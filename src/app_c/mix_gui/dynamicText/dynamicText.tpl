<div class="cover">
    <div id="text" w-class="row">
        {{if it.image}}<img src="{{it.image}}" w-class="icon" />{{end}}
        {{if it.text || it.text === 0}}<span w-class="text" style="color: {{it.color || '#fff'}};">{{it.text}}</span>{{end}}
    </div>
</div>
