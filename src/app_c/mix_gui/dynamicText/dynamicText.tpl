{{let isLong = String(it.text).length > 5}}
<div class="cover">
    <div id="text" w-class="{{it.image ? 'row' : 'row higher'}}">
        {{if it.image}}<img src="{{it.image}}" w-class="icon" />{{end}}
        {{if it.text || it.text === 0}}<span w-class="{{isLong ? 'text long' : 'text'}}" style="color: {{it.color || '#fff'}};">{{it.text}}</span>{{end}}
    </div>
</div>
