<div class="cover" w-class="layer">
    {{if it.showTips > 99}}
    <app_c-red_dot-arrowTips-arrowTips w-class="{{'t' + it.showTips}}" style="transform: rotate(135deg)"></app_c-red_dot-arrowTips-arrowTips>
    {{end}}
</div>
