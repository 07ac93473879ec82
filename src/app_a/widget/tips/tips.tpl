<div w-class="tips" style="top: {{300 + 112 * it2.line}}px" anim="popAnim-end-animEnd">
    {{if it.text}}
    <div w-class="plate">
        {{if it.icon}}<img src="{{it.icon}}" w-class="icon" />{{end}}
        <span w-class="text">{{it.text}}</span>
    </div>
    {{end}}
</div>
