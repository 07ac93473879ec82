<div class="cover column center" w-class="scene">
    {{if it.isRight}}
    {{if it.lightShow}}<img src="ad_shine" w-class="light" />{{end}}
    <img src="star" id="icon" w-class="star" />
    {{if it.lightShow}}<img src="flashAnim" w-class="sparkle" />{{end}}
    {{else}}
    <img src="result_icon_cha" w-class="miss" />
    {{end}}
    {{if it.smokeShow}}
    <div w-class="smoke" style="right: {{it.smokeX}}px; top: {{it.smokeY}}px">
        <div w-class="puff"></div>
        <div w-class="puff small"></div>
        <div w-class="puff"></div>
    </div>
    {{end}}
</div>
