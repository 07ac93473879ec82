<div w-class="layer">
    {{if it.clickBubble}}
    <div w-class="place" style="bottom: {{it.bottom}}%; right: {{it.right}}%">
        <app_c-red_dot-arrowTips-arrowTips style="transform: rotate(120deg)"></app_c-red_dot-arrowTips-arrowTips>
    </div>
    {{end}}
</div>
