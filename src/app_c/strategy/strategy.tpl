<div w-class="book">
    <img src="tb_book" w-class="icon" />
    <span class="on_blue" w-class="label">学校秘籍</span>
</div>
