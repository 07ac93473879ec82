<div w-class="students">
    <div w-class="plate"></div>
    <img src="tb_xueshengtubiao" w-class="icon" />
    <span w-class="number">{{it.stu + '/' + it.max}}</span>
</div>
