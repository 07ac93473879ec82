<div class="cover" on-tap="closePage">
    {{if it.textShow}}<span w-class="text" style="color: {{it.textColor || '#7e7e7e'}}">点击屏幕任意位置退出</span>{{end}}
</div>
