<div w-class="runs">
    {{for piece of it2.pieces}}
    {{if piece.text === '\n'}}
    <div w-class="break"></div>
    {{else}}
    <span
        w-class="{{piece.isHigh ? 'piece high' : 'piece'}}"
        style="
            font-size: {{it.size || 34}}px;
            line-height: {{it.line || 52}}px;
            color: {{piece.isHigh ? it.highlight : it.color}};
        "
    >{{piece.text}}</span>
    {{end}}
    {{end}}
</div>
