<div w-class="arrow">
    <img src="tipsEffectAnim" w-class="glow" />
    <img src="finger" w-class="finger" />
</div>
