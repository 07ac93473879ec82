<div w-class="e0" anim="popAnim-end-animEnd">
    {{if it.text}}
    <div w-class="e1">
        <div w-class="e2"><span w-class="e3">{{it.text}}</span></div>
    </div>
    {{end}}
</div>
