<div class="cover" on-tap="exitEffect">
    {{if it.manual && it.tip}}<span class="title" w-class="hint">点击屏幕任意位置关闭</span>{{end}}
</div>
