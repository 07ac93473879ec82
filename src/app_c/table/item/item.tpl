<div w-class="row">
    <div w-class="cell"><span w-class="text">{{it.value.class_name + '.' + it.value.stu_num + '人'}}</span></div>
    <div w-class="cell"><span w-class="number">{{it.value.chinese}}</span><img src="{{'testpinfen_icon_' + it.value.chinese_level}}" w-class="grade" /></div>
    <div w-class="cell"><span w-class="number">{{it.value.math}}</span><img src="{{'testpinfen_icon_' + it.value.math_level}}" w-class="grade" /></div>
</div>
