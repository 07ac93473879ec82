<div w-class="{{it && it.widget ? 'button' : it && it.isGradients ? 'ground fading' : 'ground'}}" on-tap="closePage" w-plugin='{{it && it.widget ? JSON.stringify({ mod: "zu_common/ui/press" }) : ""}}'>
    {{if it && it.widget}}<widget w-tag="{{it.widget}}">{{it.content}}</widget>{{end}}
</div>
