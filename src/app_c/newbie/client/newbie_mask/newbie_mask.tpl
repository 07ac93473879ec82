<div w-class="{{it.isAnim ? 'mask night' : it.isDeep ? 'mask deep' : 'mask'}}">
    {{if it.txt}}
    <span w-class="{{(it.stroke ? 'e1 e2' : 'e1') + (it.color ? ' arriving' : '')}}" style="color: {{it.color || '#ffffff'}}">{{it.txt}}</span>
    {{end}}
</div>
