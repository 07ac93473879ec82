<div w-class="ring">
    <div w-class="ground"></div>
    <div w-class="overflow">
        {{if it.left.isShown}}<img src="circle_left" id="leftImage" w-class="half" style="transform: rotate({{it.left.angle}}deg)" />{{end}}
    </div>
    <div w-class="overflow">
        {{if it.right.isShown}}<img src="circle_right" id="rightImage" w-class="half shifted" style="transform: rotate({{it.right.angle}}deg)" />{{end}}
    </div>
</div>
