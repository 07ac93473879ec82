<div w-class="layer" on-tap="handleClick">
    <div w-class="bar" style="top: {{it.barOffset}}px">
        <span w-class="text">{{it2.text}}</span>
    </div>
</div>
