<div w-class="lane">
    <div id="msg" w-class="line">
        <img src="{{'mod_student' + it.info.imgIndex + '_head'}}" w-class="head" />
        <span w-class="text" style="color: {{it.info.color || '#ffffff'}}; opacity: {{it.info.opacity === undefined ? 1 : it.info.opacity}}">{{it2.text}}</span>
    </div>
</div>
